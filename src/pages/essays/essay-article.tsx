import { useSignal } from '@preact/signals'
import type { ReaderEssay, ReaderEssayImage, ReaderEssayTopic } from '../../api/essays/essay'
import { EssayNetworkImage } from '../../common/essays/essay-network-image'
import { essayTextPieces } from '../../common/essays/essay-topic-text'
import { EssayTopicArgs } from '../../common/route-arguments/essay-routes'
import { openUserHomeCallback } from '../../common/users/open-user-home'
import { navigator } from '../../navigation/navigator'
import { VarnelFormat } from '../../text/format'
import { VarnelEssayComponentText } from '../../text/groups/components/essay-text'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { VarnelUserHomePageText } from '../../text/groups/users/user-home-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelSelectableText } from '../../ui/input/varnel-selectable-text'
import { VarnelImageViewer } from '../../ui/viewer/varnel-image-viewer'
import styles from './essay-article.module.css'

interface ArticleProps {
  readonly essay: ReaderEssay
}

const openTopic = ({ key, displayName }: ReaderEssayTopic): void =>
  void navigator.push('/essay-detail/topic', new EssayTopicArgs(key, displayName))

/** An essay from its author's name to its topics. */
export function EssayArticle({ essay }: ArticleProps) {
  const text = useText(VarnelEssayComponentText)
  const { title, topics } = essay
  const notice = useNotice(essay)
  const sections = sectionsOf(essay)
  const named = new Set(
    sections.flatMap((section) =>
      'text' in section ? essayTextPieces(section.text, topics).flatMap(({ topic }) => topic?.key ?? []) : [],
    ),
  )
  const others = topics.filter(({ key }) => !named.has(key))
  return (
    <article class={styles.article}>
      {notice && <p class={styles.notice}>{notice}</p>}
      <Author essay={essay} />
      {title && (
        <h2 class={styles.title} dir="auto">
          {title}
        </h2>
      )}
      {sections.map((section, index) =>
        'text' in section ? (
          <EssayText key={index} text={section.text} topics={topics} />
        ) : (
          <EssayImages key={index} images={section.images} all={essay.images} />
        ),
      )}
      {others.length > 0 && (
        <div class={styles.topics}>
          {others.map((topic) => (
            <VarnelTag
              key={topic.key}
              label={text.topic({ name: topic.displayName })}
              onTap={() => openTopic(topic)}
              data-key={`essay-topic-${topic.key}`}
            />
          ))}
        </div>
      )}
    </article>
  )
}

type Section = { readonly text: string } | { readonly images: readonly ReaderEssayImage[] }

/** Pictures that follow each other belong together. */
export function sectionsOf({ blocks }: Pick<ReaderEssay, 'blocks'>): readonly Section[] {
  const sections: Section[] = []
  for (const block of blocks) {
    const last = sections.at(-1)
    if ('text' in block) sections.push(block)
    else if (last && 'images' in last) sections.splice(-1, 1, { images: [...last.images, block.image] })
    else sections.push({ images: [block.image] })
  }
  return sections
}

/** What its author has to know of it. */
function useNotice({ status, firstPublishedAt, pendingEdit }: ReaderEssay): string | null {
  const text = useText(VarnelEssaysPageText)
  if (status === 'rejected') return firstPublishedAt ? text.takenDownNotice : text.rejectedNotice
  if (status === 'pending') return text.pendingNotice
  if (!pendingEdit) return null
  return pendingEdit.status === 'pending' ? text.editPendingNotice : text.editRejectedNotice
}

function Author({ essay: { author, firstPublishedAt, createdAt, editedAt } }: ArticleProps) {
  const text = useText(VarnelEssayComponentText)
  const people = useText(VarnelUserHomePageText)
  const date = firstPublishedAt ?? createdAt
  const facts = [date && VarnelFormat.relativeTime(date), editedAt && text.edited].filter(Boolean).join(' · ')
  const content = (
    <>
      <VarnelAvatar name={author.displayName} imageUrl={author.avatarUrl} size={40} />
      <span class={styles.names}>
        <span class={styles.name}>{author.displayName}</span>
        {facts && <span class={styles.facts}>{facts}</span>}
      </span>
    </>
  )
  const open = openUserHomeCallback(author.userId)
  if (!open) return <div class={styles.author}>{content}</div>
  const label = people.openSemanticLabel({ name: author.displayName })
  return (
    <VarnelPressable class={styles.author} onTap={open} aria-label={label} data-key="essay-author">
      {content}
    </VarnelPressable>
  )
}

interface EssayTextProps {
  readonly text: string
  readonly topics: readonly ReaderEssayTopic[]
}

const EssayText = ({ text, topics }: EssayTextProps) => (
  <VarnelSelectableText class={styles.text}>
    {text
      .trim()
      .split(/\n\s*\n/)
      .map((paragraph, index) => (
        <p key={index} dir="auto">
          {essayTextPieces(paragraph, topics).map(({ text, topic }, place) =>
            topic ? (
              <button key={place} type="button" class={styles.topic} onClick={() => openTopic(topic)}>
                {text}
              </button>
            ) : (
              text
            ),
          )}
        </p>
      ))}
  </VarnelSelectableText>
)

interface EssayImagesProps {
  readonly images: readonly ReaderEssayImage[]
  /** Those of the whole essay, to be leafed through from any of them. */
  readonly all: readonly ReaderEssayImage[]
}

/** Neither a strip nor a tower. */
function ratioOf({ width, height }: ReaderEssayImage): number {
  const ratio = width && height && width > 0 && height > 0 ? width / height : 4 / 3
  return Math.min(Math.max(ratio, 0.75), 1.9)
}

/** Pictures side by side in one frame, as the first one is shaped. */
function EssayImages({ images, all }: EssayImagesProps) {
  const text = useText(VarnelEssayComponentText)
  const index = useSignal(0)
  const position = { index: index.value + 1, total: images.length }
  const open = (image: ReaderEssayImage) =>
    void VarnelImageViewer.show(all, all.indexOf(image), ({ imageId }) => (
      <EssayNetworkImage imageId={imageId} fit="contain" />
    ))
  const follow = ({ scrollLeft, clientWidth }: HTMLElement) => {
    index.value = Math.round(Math.abs(scrollLeft) / clientWidth)
  }
  return (
    <div class={styles.images} style={{ 'aspect-ratio': ratioOf(images[0]!) }}>
      <div class={styles.strip} onScroll={({ currentTarget }) => follow(currentTarget)}>
        {images.map((image, place) => (
          <VarnelPressable
            key={image.imageId}
            class={styles.image}
            pressedScale={1}
            onTap={() => open(image)}
            aria-label={text.imageSemanticLabel}
            data-key="essay-image"
          >
            {Math.abs(place - index.value) <= 1 && <EssayNetworkImage imageId={image.imageId} />}
          </VarnelPressable>
        ))}
      </div>
      {images.length > 1 && (
        <div class={styles.badge} role="img" aria-label={text.imagePositionSemanticLabel(position)}>
          <VarnelTag label={text.imagePosition(position)} scrimOpacity={0.72} />
        </div>
      )}
    </div>
  )
}
