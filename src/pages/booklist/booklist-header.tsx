/*
 * Draws what stands above the tabs, and the latest change shown among the works. The header and
 * the latest change get plain values as props, which lets the ghost of the page use the header
 * with sample data. The strip of actions takes the whole controller instead, because its buttons
 * depend on signals of the core, the subscription and the membership, and call back into the
 * controller.
 */
import { useSignal } from '@preact/signals'
import type { ReaderCollectionDetail, ReaderCollectionMembershipChange } from '../../api/collections/collection-detail'
import { typeCardKeys, typeCardKinds } from '../../api/explore/type-card-kind'
import { avatarTiles } from '../../common/booklists/collection-row'
import { BookshelfHeart } from '../../common/works/bookshelf-heart'
import { VarnelFormat } from '../../text/format'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelCollectionAvatar } from '../../ui/covers/varnel-collection-avatar'
import type { BooklistDetailController } from './booklist-detail-controller'
import styles from './booklist-header.module.css'

interface BooklistHeaderProps {
  readonly detail: ReaderCollectionDetail
  /**
   * Passed apart from the detail because the controller takes it from the subscription session,
   * not straight from the detail.
   */
  readonly subscriberCount: number
}

/** What the booklist is called, what it is for, and who keeps it. */
export function BooklistHeader({ detail, subscriberCount }: BooklistHeaderProps) {
  const text = useText(VarnelBooklistDetailPageText)
  const { title, books, avatarUrl, bookCount } = detail
  // Trimming comes before the choice: a recommendation of nothing but spaces becomes '' and gives
  // way to the description. If that is blank as well, no preface is rendered.
  const preface = detail.recommendationReason?.trim() || detail.description.trim()
  const owner = detail.ownerLabel.trim()
  // useEyebrow is a hook called within the JSX. That works because it runs in each render; it must
  // not move behind a condition. The bdi elements keep names and numbers in another writing
  // direction from reordering the text around them.
  return (
    <header class={styles.header}>
      <div class={styles.head}>
        <VarnelCollectionAvatar name={title} tiles={avatarTiles(books)} imageUrl={avatarUrl} size={56} />
        <div class={styles.names}>
          <p class={styles.eyebrow}>{useEyebrow(detail)}</p>
          <h1 class={styles.title} dir="auto">
            {title}
          </h1>
        </div>
      </div>
      {preface && <Preface text={preface} />}
      <div class={styles.signature}>
        {owner && (
          <p class={styles.owner}>
            {text.curatorRole} <bdi>{owner}</bdi>
          </p>
        )}
        <p class={styles.counts}>
          <bdi>
            <b>{VarnelFormat.count(bookCount)}</b> {text.bookStatLabel(bookCount)}
          </bdi>
          {subscriberCount > 0 && (
            <>
              {' · '}
              <bdi>
                <b>{VarnelFormat.count(subscriberCount)}</b> {text.subscriberStatLabel(subscriberCount)}
              </bdi>
            </>
          )}
        </p>
      </div>
    </header>
  )
}

function useEyebrow({ tags, owned, visibility }: ReaderCollectionDetail): string {
  const text = useText(VarnelBooklistDetailPageText)
  const explore = useText(VarnelExplorePageText)
  // Only the first tag counts; without tags this is ''.
  const tag = tags[0]?.trim() ?? ''
  // A tag that equals a known card key is shown by that kind's translated title, any other tag as
  // it is written.
  const genre = typeCardKinds.find((kind) => typeCardKeys[kind] === tag)
  // Whatever is neither public nor unlisted reads as private. The result is used only for an owned
  // booklist.
  const seenBy =
    visibility === 'public' ? text.publicPill : visibility === 'unlisted' ? text.unlistedPill : text.privatePill
  // Empty parts are dropped before joining, so no separator is left hanging: an untagged list of
  // somebody else gives the kind alone, while a tagged list of one's own gives three parts with
  // two dots between them.
  return [text.defaultKindPill, genre ? explore.typeCardTitle(genre) : tag, owned ? seenBy : '']
    .filter(Boolean)
    .join(' · ')
}

function Preface({ text }: { readonly text: string }) {
  // Belongs to this one preface and starts closed. The full text is rendered either way; a tap
  // changes only data-open, for the style sheet, and aria-expanded.
  const isOpen = useSignal(false)
  return (
    <VarnelPressable
      class={styles.preface}
      pressedScale={1}
      aria-expanded={isOpen.value}
      onTap={() => {
        isOpen.value = !isOpen.value
      }}
    >
      <span class={styles.prefaceText} dir="auto" data-open={isOpen.value}>
        {text}
      </span>
    </VarnelPressable>
  )
}

interface StripProps {
  readonly controller: BooklistDetailController
}

/** Subscribing, and joining those who talk about it. */
export function BooklistActions({ controller }: StripProps) {
  const text = useText(VarnelBooklistDetailPageText)
  const { core, discussion } = controller
  // These are signals, not values: reading .value during the render is what makes the strip follow
  // them.
  const { canJoin, isJoining, isSettled, level } = discussion.membership
  const isSubscribed = controller.isSubscribed.value
  // Compared with false on purpose: without a detail `owned` is undefined, and a plain negation
  // would offer the button too early. Owners don't get it.
  const canSubscribe = core.detail.value?.owned === false && core.canShare.value
  // Where nobody talks yet, there is nothing to be a member of.
  const isMember = level.value !== null && controller.hasDiscussion.value
  const canSpeak = core.isOpen.value
  // With nothing to offer, the strip goes altogether instead of leaving an empty box.
  if (!isMember && !canSpeak && !canSubscribe) return null
  // A member sees the level, and isMember guarantees that it isn't null. Others see a button only
  // where they can speak and once the membership is settled: it joins if canJoin holds, and
  // otherwise leads to writing. Until it is settled, the strip may stand without that button.
  return (
    <div class={styles.strip}>
      <div class={styles.actions}>
        {canSubscribe && (
          <VarnelButton
            label={isSubscribed ? text.subscribed : text.subscribe}
            size="small"
            multiline
            variant={isSubscribed ? 'bordered' : 'filled'}
            leading={
              <BookshelfHeart active={isSubscribed} size={14} color={isSubscribed ? undefined : 'currentColor'} />
            }
            onPressed={controller.toggleSubscription}
            aria-pressed={isSubscribed}
            data-key="booklist-detail-subscribe"
          />
        )}
        {isMember ? (
          <p class={styles.level} data-key="booklist-detail-level">
            <span aria-hidden="true">{text.memberLevel({ level: level.value! })}</span>
            <span class={styles.spoken}>{text.memberLevelSemantic({ level: level.value! })}</span>
          </p>
        ) : (
          canSpeak &&
          isSettled.value && (
            <VarnelButton
              label={canJoin.value ? text.joinMembership : text.discussionJoin}
              size="small"
              multiline
              variant="bordered"
              loading={isJoining.value}
              onPressed={canJoin.value ? () => void controller.join() : controller.startWriting}
              data-key="booklist-detail-join"
            />
          )
        )}
      </div>
    </div>
  )
}

interface LatestChangeProps {
  readonly change: ReaderCollectionMembershipChange
  readonly onOpen: (workId: string) => void
}

/** What has come and gone since the reader last looked. */
export function BooklistLatestChange({ change, onOpen }: LatestChangeProps) {
  const text = useText(VarnelBooklistDetailPageText)
  // The short names are the ones the text for the counts expects. Added books can be opened one by
  // one; removed ones appear only as a number.
  const { changedAt, addedCount: added, removedCount: removed, addedBooks } = change
  return (
    <section class={styles.change}>
      <h2 class={styles.changeTitle}>{text.latestChangeTitle}</h2>
      <p class={styles.changeFacts}>
        {VarnelFormat.relativeTime(changedAt)} · {text.latestChangeCounts({ added, removed })}
      </p>
      {addedBooks.map(({ workId, title }) => (
        <VarnelButton
          key={workId}
          label={title}
          variant="plain"
          size="small"
          onPressed={() => onOpen(workId)}
          data-key={`collection-change-${workId}`}
        />
      ))}
    </section>
  )
}
