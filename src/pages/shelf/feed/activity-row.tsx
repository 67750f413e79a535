import type { ReaderFeedActivity } from '../../../api/shelf/reader-activity-api'
import { openUserHomeCallback } from '../../../common/users/open-user-home'
import { VarnelFormat } from '../../../text/format'
import { VarnelShelfPageText } from '../../../text/groups/shelf/shelf-text'
import { VarnelUserHomePageText } from '../../../text/groups/users/user-home-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../../ui/covers/varnel-avatar'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelSupportedLanguage } from '../../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../../ui/language/varnel-language-chip'
import styles from './activity-row.module.css'

const actions = {
  update: 'update',
  new_work: 'newWork',
  booklist: 'booklist',
  discussion: 'discussion',
  review: 'review',
  essay: 'essay',
} as const

interface ActivityRowProps {
  readonly activity: ReaderFeedActivity
  readonly onTap: () => void
}

/** Who did what, and what others think of it. */
export function ActivityRow({ activity, onTap }: ActivityRowProps) {
  const text = useText(VarnelShelfPageText)
  const people = useText(VarnelUserHomePageText)
  const { activityId, type, actorId, actorDisplayName: author, title, likeCount, commentCount, createdAt } = activity
  const action = text.feedAction(type ? actions[type] : 'unknown')
  const time = createdAt ? VarnelFormat.relativeTime(createdAt) : activity.time
  const language = VarnelSupportedLanguage.fromLocale(activity.sourceLocale)
  const openActor = openUserHomeCallback(actorId)
  const face = <VarnelAvatar name={author} imageUrl={activity.actorAvatarUrl} size={36} />
  const label = text.feedItemSemanticLabel({
    author,
    language: language ? VarnelSupportedLanguage.label(language) : '',
    action,
    title,
    time,
    likes: likeCount,
    comments: commentCount,
  })
  return (
    <div class={styles.row}>
      {openActor ? (
        <VarnelPressable class={styles.face} onTap={openActor} aria-label={people.openSemanticLabel({ name: author })}>
          {face}
        </VarnelPressable>
      ) : (
        face
      )}
      <VarnelPressable
        class={styles.words}
        pressedScale={0.99}
        onTap={onTap}
        aria-label={label}
        data-key={`shelf-feed-${activityId}`}
      >
        <span class={styles.actor}>
          <span class={styles.name}>{author}</span>
          {language && <VarnelLanguageChip language={language} />}
          <span>{action}</span>
        </span>
        <span class={styles.title}>{title}</span>
        <span class={styles.facts}>
          {time}
          <Count icon="heart" count={likeCount} />
          <Count icon="comment" count={commentCount} />
        </span>
      </VarnelPressable>
    </div>
  )
}

const Count = ({ icon, count }: { readonly icon: 'heart' | 'comment'; readonly count: number }) => (
  <span class={styles.count}>
    <VarnelIcon name={icon} size={12} color="currentColor" />
    {VarnelFormat.count(count)}
  </span>
)
