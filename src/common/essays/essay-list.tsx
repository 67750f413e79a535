import { effect, untracked } from '@preact/signals'
import type { ReaderEssayCard } from '../../api/essays/essay-card'
import { Latest, type Read } from '../../core/latest'
import type { Page } from '../../core/model'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import type { PageController } from '../../navigation/page-controller'
import { VarnelFormat } from '../../text/format'
import { VarnelEssayComponentText } from '../../text/groups/components/essay-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { PagedList } from '../lists/paged-list'
import { EssayDetailArgs } from '../route-arguments/essay-routes'
import styles from './essay-list.module.css'
import { EssayNetworkImage } from './essay-network-image'
import { essaySession } from './essay-session'

interface EssayListOptions {
  /** The first load waits for `load`. */
  readonly startsLater?: boolean
}

/** Essays in pages. What the reader deletes leaves the list, on whichever page they do it. */
export function essayList<Facts>(
  owner: PageController,
  fetchPage: (cursor?: string) => Read<Page<ReaderEssayCard> & Facts>,
  options?: EssayListOptions,
): PagedList<ReaderEssayCard, Facts> {
  const session = find(essaySession)
  const list = new PagedList(new Latest(owner), fetchPage, ({ essayId }) => essayId, options)
  const follow = () => {
    for (const { essayId, topics } of list.items.value) {
      session.noteTopics(essayId, topics)
      if (session.isDeleted(essayId)) untracked(() => list.remove(essayId))
    }
  }
  owner.onClose(effect(follow))
  return list
}

export const sampleEssay: ReaderEssayCard = {
  essayId: '',
  author: { userId: '', displayName: 'xxxxxxxx', avatarUrl: null },
  title: 'xxxxx xxxxxxxx',
  excerpt: 'xxxxx xxxx xxxxxxx xxx '.repeat(5),
  coverImage: null,
  imageCount: 0,
  topics: [],
  likeCount: 0,
  commentCount: 0,
  liked: false,
  firstPublishedAt: new Date(),
  position: null,
}

interface EssayListCardProps {
  readonly essay: ReaderEssayCard
  /** Left out on the author's own page. */
  readonly showsAuthor?: boolean
}

/** An essay in a list; a tap opens it. */
export function EssayListCard({ essay, showsAuthor = true }: EssayListCardProps) {
  const text = useText(VarnelEssayComponentText)
  const session = find(essaySession)
  const { essayId, author, title, excerpt, coverImage, imageCount, firstPublishedAt } = essay
  const like = session.like(essayId, { isOn: essay.liked, count: essay.likeCount })
  const time = firstPublishedAt && <time>{VarnelFormat.relativeTime(firstPublishedAt)}</time>
  return (
    <VarnelPressable
      class={styles.card}
      onTap={() => void navigator.push('/essay-detail', new EssayDetailArgs(essayId))}
      aria-label={text.cardSemanticLabel({ author: author.displayName, title: title ?? excerpt })}
      data-key={`essay-card-${essayId}`}
    >
      <span class={styles.words}>
        {showsAuthor && (
          <span class={styles.author}>
            <VarnelAvatar name={author.displayName} imageUrl={author.avatarUrl} size={24} />
            <span class={styles.name}>{author.displayName}</span>
            {time}
          </span>
        )}
        {title && (
          <span class={styles.title} dir="auto">
            {title}
          </span>
        )}
        {excerpt && (
          <span class={title ? styles.excerpt : `${styles.excerpt} ${styles.alone}`} dir="auto">
            {excerpt}
          </span>
        )}
        <span class={styles.facts}>
          <span class={like.isOn ? `${styles.fact} ${styles.on}` : styles.fact}>
            <VarnelIcon name="heart" size={12} color="currentColor" state={like.isOn ? 'active' : 'defaultState'} />
            {VarnelFormat.count(like.count)}
          </span>
          <span class={styles.fact}>
            <VarnelIcon name="comment" size={12} color="currentColor" />
            {VarnelFormat.count(session.commentCount(essayId, essay.commentCount))}
          </span>
          {!showsAuthor && time}
        </span>
      </span>
      {coverImage && (
        <span class={styles.picture}>
          <EssayNetworkImage imageId={coverImage.imageId} />
          {imageCount > 1 && (
            <span class={styles.badge}>
              <VarnelTag label={text.imageCount({ count: imageCount })} scrimOpacity={0.72} />
            </span>
          )}
        </span>
      )}
    </VarnelPressable>
  )
}
