import { ReaderCollectionApi } from '../../api/collections/reader-collection-api'
import { exploreApi } from '../../api/explore/explore-api'
import type { ExploreBooklist } from '../../api/explore/explore-lists'
import { VarnelBooklistShelfCard } from '../../common/booklists/booklist-shelf-card'
import { myCollectionsSession } from '../../common/booklists/my-collections-session'
import { ListBody } from '../../common/lists/list-body'
import { PagedList } from '../../common/lists/paged-list'
import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import { Behavior } from '../../core/behavior'
import { readAs } from '../../core/latest'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelExploreBooklistsPageText } from '../../text/groups/explore/explore-booklists-text'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { VarnelShelfPageText } from '../../text/groups/shelf/shelf-text'
import { useText } from '../../text/use-text'
import { VarnelPage } from '../../ui/page/varnel-page'
import styles from './explore-lists.module.css'

/** The platform's public booklists, those first that most readers follow. */
export class PublicBooklistsController extends PageController {
  private readonly api = find(exploreApi)
  private readonly mine = find(myCollectionsSession)
  readonly list = new PagedList(
    this.latest(),
    (cursor) =>
      readAs(this.api.publicBooklists(20, { cursor }), (page) => ({
        ...page,
        items: this.mine.withoutDeleted(page.items),
      })),
    ({ collectionId }) => collectionId,
  )

  constructor() {
    super()
    this.watch(
      () => this.mine.revision.value,
      () => this.list.edit((items) => this.mine.withoutDeleted(items)),
    )
    this.watch(
      () => ReaderCollectionApi.visibilityRevision.value,
      () => void this.list.refresh(),
    )
  }

  open = ({ collectionId }: ExploreBooklist, position: number): void => {
    Behavior.cardClick('explore_booklists', 'collection', { position, collectionId })
    void navigator.push('/booklist-detail', new BooklistDetailArgs(collectionId))
  }
}

function PublicBooklistsPage({ controller }: PageProps<PublicBooklistsController>) {
  const text = useText(VarnelExploreBooklistsPageText)
  const { list } = controller
  const count = list.items.value.length
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={0}>
      {count > 0 && (
        <p class={styles.count}>{list.end.value === 'end' ? text.count({ count }) : text.countLoaded({ count })}</p>
      )}
      <ListBody
        list={list}
        sample={sampleBooklist}
        gap={20}
        text={text}
        empty={{ drawing: 'shelf', title: text.empty }}
        row={(booklist, place) => (
          <PublicBooklistsRow
            key={booklist.collectionId}
            booklist={booklist}
            onTap={() => controller.open(booklist, place)}
          />
        )}
      />
    </VarnelPage>
  )
}

function PublicBooklistsRow({ booklist, onTap }: { readonly booklist: ExploreBooklist; readonly onTap: () => void }) {
  const text = useText(VarnelExplorePageText)
  const shelf = useText(VarnelShelfPageText)
  const { collectionId, title, bookCount, books, origin, isAiGenerated } = booklist
  const curator = booklist.curator.trim()
  return (
    <VarnelBooklistShelfCard
      title={title}
      bookCount={bookCount}
      covers={books}
      curator={curator && shelf.booklistCurator({ name: curator })}
      badge={origin && text.booklistOrigin(isAiGenerated)}
      onTap={onTap}
      data-key={`explore-booklist-${collectionId}`}
    />
  )
}

/** Words of a usual length, for the cards that show until the first booklists have come. */
export const sampleBooklist: ExploreBooklist = {
  collectionId: '',
  title: 'A booklist of usual length',
  curator: 'Somebody',
  description: '',
  bookCount: 12,
  subscriberCount: 0,
  books: [],
  avatarUrl: null,
  origin: null,
  recommendationReason: null,
  ownerType: null,
  isAiGenerated: false,
  isEditorPick: false,
}

export default pageModule({ page: PublicBooklistsPage, controller: () => new PublicBooklistsController() })
