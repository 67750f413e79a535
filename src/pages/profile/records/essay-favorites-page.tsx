import { readerEssayApi } from '../../../api/essays/reader-essay-api'
import { EssayListCard, essayList, sampleEssay } from '../../../common/essays/essay-list'
import { essaySession } from '../../../common/essays/essay-session'
import { ListBody } from '../../../common/lists/list-body'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelEssaysPageText } from '../../../text/groups/essays/essays-text'
import { useText } from '../../../text/use-text'
import { VarnelPage } from '../../../ui/page/varnel-page'
import styles from './records.module.css'

/** The essays that the reader has saved. One that they save no more leaves at once. */
class EssayFavoritesController extends PageController {
  private readonly session = find(essaySession)
  readonly essays = essayList(this, (cursor) => find(readerEssayApi).favorites(cursor))

  isSaved = ({ essayId }: { readonly essayId: string }): boolean =>
    this.session.favorite(essayId, { isOn: true, count: 0 }).isOn
}

function EssayFavoritesPage({ controller }: PageProps<EssayFavoritesController>) {
  const text = useText(VarnelEssaysPageText)
  return (
    <VarnelPage title={text.favoritesTitle} backLabel={text.back}>
      <div>
        {controller.essays.items.value.length > 0 && <p class={styles.summary}>{text.favoritesSummary}</p>}
        <ListBody
          list={controller.essays}
          text={{ loadFailed: text.favoritesLoadFailed, retry: text.retry, loadMoreFailed: text.loadMoreFailed }}
          sample={sampleEssay}
          gap={12}
          isWanted={controller.isSaved}
          empty={{ drawing: 'letter', title: text.favoritesEmpty }}
          row={(essay) => <EssayListCard key={essay.essayId} essay={essay} />}
        />
      </div>
    </VarnelPage>
  )
}

export default pageModule({ page: EssayFavoritesPage, controller: () => new EssayFavoritesController() })
