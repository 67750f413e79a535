/*
 * Draws the page of one booklist from its controller's signals and sends taps back to the
 * controller. The page shows one of three things: trouble, the booklist, or a ghost while neither
 * is there. Below the header the tab bar chooses between the works and the discussion, and the
 * discussion brings a bar of its own at the foot. Scrolling is handled apart from rendering, by
 * writing to the elements directly. The default export pairs the page with a factory that makes
 * its controller from the route's arguments.
 */
import { useRef } from 'preact/hooks'
import { ReaderCollectionDetail } from '../../api/collections/collection-detail'
import { CoinTipButton } from '../../common/coins/coin-tip-button'
import { requireAccount } from '../../common/guest/guest-gate'
import type { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import { navigator } from '../../navigation/navigator'
import { type PageProps, pageModule } from '../../navigation/route'
import { keyboardInset } from '../../platform/screen'
import { VarnelFormat } from '../../text/format'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { PullToRefresh } from '../../ui/lists/pull-to-refresh'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import { BooklistCatalogView, GhostCatalog } from './booklist-catalog-view'
import { BooklistDetailController } from './booklist-detail-controller'
import styles from './booklist-detail-page.module.css'
import { type BooklistDiscussionSort, discussionSorts } from './booklist-discussion'
import { BooklistActions, BooklistHeader, BooklistLatestChange } from './booklist-header'
import { BooklistManagementView } from './booklist-management-view'
import { openMore } from './booklist-more-sheet'
import { BooklistNoticeBar } from './booklist-notice-views'
import { DiscussionBar, DiscussionView } from './discussion-view'
import { composePost } from './post-composer'

type Props = PageProps<BooklistDetailController>

/** The title comes into the bar while the large one scrolls out of sight, between these two places. */
const titleFades = { from: 40, to: 72 }

/** One booklist: its works and what readers say about them. */
function BooklistDetailPage({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const detail = controller.core.detail.value
  const trouble = controller.core.trouble.value
  // Scrolling changes this element's opacity directly, without a render. The JSX gives 0 each
  // time, so Preact sees no difference between renders and leaves the scrolled value alone.
  const title = useRef<HTMLParagraphElement>(null)
  // An empty element right before the tabs. It scrolls with the content, so its offsetTop tells
  // where the tabs would stand if they weren't pinned.
  const beforeTabs = useRef<HTMLDivElement>(null)
  // Rendered in the same branch as beforeTabs, so `follow` checks this one and may then rely on
  // the other. Both are missing during trouble and while the ghost shows.
  const tabs = useRef<HTMLDivElement>(null)
  const follow = ({ currentTarget: page }: { readonly currentTarget: HTMLElement }) => {
    const { from, to } = titleFades
    // At a scrollTop of 56 this is (56 - 40) / 32 = 0.5. The clamp keeps it at 0 up to 40 and at 1
    // from 72 on, also when the page is pulled beyond its top and scrollTop is negative.
    title.current!.style.opacity = `${Math.min(1, Math.max(0, (page.scrollTop - from) / (to - from)))}`
    // What stands above the tabs scrolls away, so its lower edge tells whether they are pinned.
    if (tabs.current) tabs.current.dataset.pinned = `${tabs.current.offsetTop > beforeTabs.current!.offsetTop}`
  }
  // Taken from `tab`, not from the wish behind it, so the discussion and its bar can't show for a
  // booklist without one.
  const isDiscussion = controller.tab.value === 'discussion'
  // Trouble goes before detail: a booklist that was already loaded gives way to it, and the button
  // for more and the bar at the foot disappear too. Pulling to refresh is there only with a
  // detail; during trouble the retry button takes its place.
  return (
    <div class={styles.page}>
      <div class={styles.bar}>
        <VarnelPressable class={styles.icon} onTap={() => navigator.back()} aria-label={text.back} data-key="back">
          <VarnelIcon name="back" state="active" size={24} color="currentColor" />
        </VarnelPressable>
        <p ref={title} class={styles.title} style={{ opacity: 0 }} aria-hidden="true">
          {detail?.title}
        </p>
        {detail && !trouble && (
          <VarnelPressable
            class={styles.icon}
            onTap={() => void openMore(controller)}
            aria-label={text.more}
            data-key="booklist-detail-more"
          >
            <VarnelIcon name="more" state="active" size={24} color="currentColor" />
          </VarnelPressable>
        )}
      </div>
      <main class={styles.scroller} onScroll={follow}>
        <div class={styles.column}>
          {trouble ? (
            <Trouble controller={controller} />
          ) : detail ? (
            <>
              <PullToRefresh onRefresh={controller.refresh} />
              <BooklistHeader detail={detail} subscriberCount={controller.subscriberCount.value} />
              <BooklistActions controller={controller} />
              <div class={styles.tip}>
                <CoinTipButton
                  tips={controller.tips}
                  source={{ kind: 'collection', name: detail.title }}
                  data-key="booklist-detail-tip"
                />
              </div>
              <BooklistNoticeBar notices={controller.notices} />
              <div ref={beforeTabs} />
              <div ref={tabs} class={styles.tabs}>
                <TabBar controller={controller} />
              </div>
              <div class={styles.content} data-fills={controller.hasDiscussion.value}>
                {isDiscussion ? (
                  <DiscussionView controller={controller} />
                ) : (
                  <Works controller={controller} detail={detail} />
                )}
              </div>
            </>
          ) : (
            <Ghost />
          )}
        </div>
      </main>
      {isDiscussion && !trouble && (
        <div class={styles.foot} style={{ '--keyboard': `${keyboardInset.value}px` }}>
          <DiscussionBar controller={controller} />
        </div>
      )}
    </div>
  )
}

function Works({ controller, detail }: Props & { readonly detail: ReaderCollectionDetail }) {
  // False or an absent change both render nothing, so one check below is enough.
  const change = controller.core.isTestServer && detail.latestMembershipChange
  return (
    <>
      {change && <BooklistLatestChange change={change} onOpen={(id) => void BookDetailPresenter.openPage(id)} />}
      <BooklistCatalogView controller={controller} />
      <BooklistManagementView controller={controller} />
    </>
  )
}

function TabBar({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const { items, end } = controller.discussion.comments
  // Counts the posts loaded so far, which is the total only once the end is reached. 12 posts with
  // the end reached show their count; 12 with more to come show none, and neither does an empty
  // discussion.
  const count = items.value.length
  // The index and the order of the items belong together: catalog is 0, discussion is 1. Where the
  // discussion has no tab, `tab` is 'catalog', so the index stays within the single item.
  const isDiscussion = controller.tab.value === 'discussion'
  // Of a longer discussion nobody knows how many posts there are.
  const trailing = count > 0 && end.value === 'end' ? VarnelFormat.count(count) : undefined
  return (
    <>
      <VarnelTabs
        look="section"
        items={
          controller.hasDiscussion.value
            ? [text.catalogTab, { label: text.discussionTab, trailing }]
            : [text.catalogTab]
        }
        index={isDiscussion ? 1 : 0}
        onChanged={(index) => controller.selectTab(index === 1 ? 'discussion' : 'catalog')}
      />
      {isDiscussion && <DiscussionTools controller={controller} />}
    </>
  )
}

/**
 * Writing and sorting depend on different things. A closed discussion that can still be read has
 * no button to write, and the sort button shows only on the test server, where reading a page of
 * posts sends the sort along.
 */
function DiscussionTools({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const { discussion, core } = controller
  // The Record type demands a label for each sort, so a new one in discussionSorts won't compile
  // until it is named here.
  const labels: Readonly<Record<BooklistDiscussionSort, string>> = {
    composite: text.discussionSortComposite,
    likes: text.discussionSortLikes,
    active: text.discussionSortActive,
    active_asc: text.discussionSortActiveAsc,
  }
  // The button's label follows this signal. selectSort changes it at once and puts the former sort
  // back if the posts can't be fetched, so the label may jump back.
  const sort = discussion.sort.value
  const pick = async () => {
    const picked = await VarnelSheet.options({
      title: text.discussionSortTitle,
      options: discussionSorts.map((value) => ({
        label: labels[value],
        description: value === 'composite' ? text.discussionSortCompositeHint : null,
        value,
      })),
      selected: sort,
    })
    // Without a pick nothing happens, and picking the current sort ends in selectSort without a
    // request.
    if (picked) await discussion.selectSort(picked)
  }
  return (
    <div class={styles.tools}>
      {core.isOpen.value && (
        <VarnelButton
          label={text.composeEntry}
          variant="plain"
          size="small"
          onPressed={() => requireAccount('comment') && void composePost(discussion)}
          data-key="booklist-discussion-compose"
        />
      )}
      {core.isTestServer && (
        <VarnelButton
          label={labels[sort]}
          semanticLabel={`${text.discussionSortTitle} ${labels[sort]}`}
          variant="plainQuiet"
          size="small"
          onPressed={() => void pick()}
          data-key="booklist-discussion-sort"
        />
      )}
    </div>
  )
}

function Trouble({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  // A booklist that is gone gets no retry. Any other trouble does, and it goes through the
  // controller's refresh, which loads the discussion as well and shows no toast while trouble
  // stands, as this view already tells of it.
  if (controller.core.trouble.value === 'gone') return <VarnelPageState drawing="shelf" title={text.unavailable} />
  const retry = { label: text.retry, onPress: () => void controller.refresh(), 'data-key': 'booklist-detail-retry' }
  return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
}

/** Gives the page its shape while the booklist is on its way. */
const sample = ReaderCollectionDetail({
  title: 'xxxxxxxx xxxx',
  owner_label: 'xxxx xx',
  description: 'xxxxxx xxx '.repeat(8),
  book_count: 12,
  books: [1, 2, 3, 4].map((number) => ({ work_id: `${number}`, title: 'xxxxx xxxx', author: 'xxxx xxx' })),
})

/**
 * Uses the real header with sample data, so its layout follows any change made there. The
 * subscriber count has to be above 0, or the header would leave that part out; the sample's four
 * books give the catalog its shapes.
 */
const Ghost = () => (
  <VarnelGhost>
    <BooklistHeader detail={sample} subscriberCount={100} />
    <div class={styles.tabs} />
    <GhostCatalog works={sample.books} />
  </VarnelGhost>
)

export default pageModule({
  page: BooklistDetailPage,
  // Made from the route's arguments; its constructor already starts loading, so the first render
  // may find neither detail nor trouble and show the ghost.
  controller: (args: BooklistDetailArgs) => new BooklistDetailController(args),
})
