import { ReaderRatingItem, readerRatingApi } from '../../../api/ratings/reader-rating-api'
import { ListBody } from '../../../common/lists/list-body'
import { onePage, PagedList } from '../../../common/lists/paged-list'
import { BookDetailPresenter } from '../../../common/works/book-detail-presenter'
import { readAs } from '../../../core/latest'
import { compareNewestFirst } from '../../../core/newest-first'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelFormat } from '../../../text/format'
import { VarnelMyRatingsPageText } from '../../../text/groups/profile/my-ratings-text'
import { useText } from '../../../text/use-text'
import { VarnelRating } from '../../../ui/covers/varnel-rating'
import { VarnelSupportedLanguage } from '../../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../../ui/language/varnel-language-chip'
import { VarnelListCard } from '../../../ui/layout/varnel-list-card'
import { VarnelPage } from '../../../ui/page/varnel-page'
import styles from './my-ratings-page.module.css'

/** The works that the reader has rated, the latest first. */
class MyRatingsController extends PageController {
  readonly ratings = new PagedList(
    this.latest(),
    () =>
      onePage(
        readAs(find(readerRatingApi).list(), (items) =>
          items.toSorted((a, b) => compareNewestFirst(a.updatedAt, b.updatedAt)),
        ),
      ),
    ({ workId }) => workId,
  )

  open = async (rating: ReaderRatingItem): Promise<void> => {
    await BookDetailPresenter.openPage(rating.workId, rating)
    // They may have thought better of it there.
    if (!this.isClosed) await this.ratings.refresh()
  }
}

const sample = ReaderRatingItem({ title: 'xxxxxxxx', author: 'xxxxxx', my_rating: 4 })

function MyRatingsPage({ controller }: PageProps<MyRatingsController>) {
  const text = useText(VarnelMyRatingsPageText)
  const count = controller.ratings.items.value.length
  return (
    <VarnelPage title={text.title} backLabel={text.back}>
      {count > 0 && <p class={styles.summary}>{text.summary({ count })}</p>}
      <div>
        <ListBody
          list={controller.ratings}
          text={text}
          sample={sample}
          gap={12}
          empty={{ drawing: 'lamp', title: text.empty, message: text.emptyDescription }}
          row={(rating) => <RatingRow key={rating.workId} rating={rating} onTap={() => void controller.open(rating)} />}
        />
      </div>
    </VarnelPage>
  )
}

function RatingRow({ rating, onTap }: { readonly rating: ReaderRatingItem; readonly onTap: () => void }) {
  const text = useText(VarnelMyRatingsPageText)
  const { workId, title, author, sourceLocale, myRating, updatedAt } = rating
  const language = VarnelSupportedLanguage.fromLocale(sourceLocale)
  const label = text.rating(myRating)
  return (
    <VarnelListCard
      semanticLabel={text.itemSemanticLabel({ title, author, rating: label })}
      onTap={onTap}
      data-key={`my-rating-${workId}`}
    >
      <span class={styles.head}>
        <span class={styles.title}>{title}</span>
        {language && <VarnelLanguageChip language={language} />}
      </span>
      {author && <span class={styles.author}>{author}</span>}
      <span class={styles.rating}>
        {myRating !== null && <VarnelRating value={Math.round(myRating)} max={5} size={14} spacing={4} />}
        {label}
        {updatedAt && <span class={styles.time}>{VarnelFormat.relativeTime(updatedAt)}</span>}
      </span>
    </VarnelListCard>
  )
}

export default pageModule({ page: MyRatingsPage, controller: () => new MyRatingsController() })
