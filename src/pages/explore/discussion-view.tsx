import type { ComponentChildren } from 'preact'
import type { ExploreFrequentCollection } from '../../api/explore/discussions'
import { VarnelCollectionRow } from '../../common/booklists/collection-row'
import { ListBody, ListRefresh } from '../../common/lists/list-body'
import { sentWords } from '../../common/sending/sent-words'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { VarnelReadingWeekPageText } from '../../text/groups/profile/reading-week-text'
import { textNow, useText } from '../../text/use-text'
import { useLongPress } from '../../ui/controls/use-long-press'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelDivider } from '../../ui/layout/varnel-divider'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { DiscussionCollectionCard } from './discussion-collection-card'
import type { DiscussionController } from './discussion-controller'
import styles from './discussion-view.module.css'
import { ExplorePostRow, samplePost } from './explore-post-row'
import { openCollection, openPublicBooklists } from './open-from-explore'
import { StripBanner } from './strip-banner'

interface Props {
  readonly controller: DiscussionController
}

export function DiscussionView({ controller }: Props) {
  const { discussion, retry } = useText(VarnelExplorePageText)
  const { posts, frequent, discover } = controller
  // Below them, "no discussions" would be untrue.
  const hasBooklists = frequent.items.value.length + discover.value.length > 0
  const text = {
    retry,
    loadFailed: discussion.loadFailed,
    loadMoreFailed: discussion.loadMoreFailed,
    noMore: discussion.noMore,
  }
  return (
    <>
      <ListRefresh list={posts} text={text} />
      <StripBanner banners={controller.banners} />
      <Frequent controller={controller} />
      <Discover controller={controller} />
      {posts.items.value.length > 0 && <Header title={discussion.chattingTitle} />}
      {!(posts.isEmpty.value && hasBooklists) && (
        <ListBody
          pulledAbove
          list={posts}
          rowsAtFirst={6}
          sample={samplePost}
          text={text}
          empty={{ drawing: 'letter', title: discussion.empty }}
          row={(item, place) => (
            <div key={item.post.id}>
              {place > 0 && <VarnelDivider />}
              <ExplorePostRow
                item={item}
                reactions={controller.reactions}
                data-key={`explore-discussion-post-${item.post.id}`}
              />
            </div>
          )}
        />
      )}
    </>
  )
}

const Header = ({ title, children }: { readonly title: string; readonly children?: ComponentChildren }) => (
  <div class={styles.header}>
    <h2 class={styles.heading}>{title}</h2>
    {children}
  </div>
)

/** Where the reader talks already. */
function Frequent({ controller }: Props) {
  const text = useText(VarnelExplorePageText)
  const items = controller.frequent.items.value
  if (items.length === 0) return null
  return (
    <>
      <Header title={text.discussion.frequentTitle}>
        <VarnelButton
          label={text.discussion.viewAll}
          variant="plainQuiet"
          size="small"
          trailingIcon="chevronRight"
          onPressed={() => VarnelToast.show(text.sectionComingSoon)}
        />
      </Header>
      <div class={styles.rows}>
        {items.map((collection) => (
          <FrequentRow key={collection.collectionId} collection={collection} controller={controller} />
        ))}
      </div>
    </>
  )
}

function FrequentRow({ collection, controller }: Props & { readonly collection: ExploreFrequentCollection }) {
  const { discussion } = useText(VarnelExplorePageText)
  const week = useText(VarnelReadingWeekPageText)
  const { collectionId, title, covers, level, readSeconds } = collection
  const hold = useLongPress(() => void confirmLeave(controller, collectionId))
  return (
    <div {...hold} data-key={`explore-frequent-${collectionId}`}>
      <VarnelCollectionRow
        title={title}
        covers={covers}
        subtitle={discussion.frequentMeta({ level, duration: week.duration(readSeconds) })}
        onTap={() => openCollection(collectionId)}
      />
    </div>
  )
}

async function confirmLeave(controller: DiscussionController, collectionId: string): Promise<void> {
  const { discussion: text } = textNow(VarnelExplorePageText)
  const agreed = await VarnelSheet.confirm({
    title: text.frequentLeaveTitle,
    message: text.frequentLeaveMessage,
    confirmLabel: text.frequentLeaveConfirm,
    cancelLabel: text.frequentLeaveCancel,
  })
  if (!agreed) return
  const sent = await controller.leave(collectionId)
  VarnelToast.show(sentWords(sent, text.frequentLeaveFailed) ?? text.frequentLeft)
}

/** Where they might join. */
function Discover({ controller }: Props) {
  const { discussion: text } = useText(VarnelExplorePageText)
  const items = controller.discover.value
  if (items.length === 0) return null
  return (
    <>
      <Header title={text.discoverTitle}>
        <VarnelButton
          label={text.shuffle}
          variant="neutral"
          size="small"
          onPressed={controller.canShuffle ? controller.shuffle : undefined}
          data-key="explore-shuffle"
        />
        <VarnelButton
          label={text.more}
          variant="plainQuiet"
          size="small"
          trailingIcon="chevronRight"
          onPressed={openPublicBooklists}
        />
      </Header>
      <div class={styles.rows}>
        {items.map((item) => (
          <DiscussionCollectionCard key={item.collection.collectionId} item={item} />
        ))}
      </div>
    </>
  )
}
