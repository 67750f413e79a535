import { useRef } from 'preact/hooks'
import type { ExploreBooklist } from '../../api/explore/explore-lists'
import { VarnelCollectionPaper } from '../../common/booklists/booklist-shelf-card'
import { windowSize } from '../../platform/screen'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { RibbonCorner, VarnelCornerRibbon } from '../../ui/banner/varnel-corner-ribbon'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { useWidth } from '../../ui/layout/use-width'
import { VarnelWoodShelf } from '../../ui/shelf/varnel-wood-shelf'
import styles from './collection-feed-card.module.css'

interface CollectionFeedCardProps {
  readonly booklist: ExploreBooklist
  /** Its place in the feed, from 0. */
  readonly position: number
  readonly onTap: () => void
  readonly onOpenWork: (workId: string) => void
}

/** How many books a booklist holds and, where that is known, who keeps it. */
export function useBooklistMeta() {
  const text = useText(VarnelExplorePageText)
  return ({ bookCount: count, curator }: Pick<ExploreBooklist, 'bookCount' | 'curator'>) =>
    curator.trim() ? text.popularBooklistMeta(count, { curator: curator.trim() }) : text.bookCount(count)
}

/** A booklist with its first books on a board, each of which can be taken down. */
export function CollectionFeedCard({ booklist, position, onTap, onOpenWork }: CollectionFeedCardProps) {
  const text = useText(VarnelExplorePageText)
  const meta = useBooklistMeta()(booklist)
  const { collectionId, title, isEditorPick } = booklist
  const description = booklist.description.trim()
  return (
    <div class={styles.place}>
      <VarnelCollectionPaper>
        <div class={styles.card}>
          <VarnelPressable
            class={styles.head}
            pressedScale={0.99}
            onTap={onTap}
            aria-label={VarnelSemantics.pair(title, meta)}
            data-key={`explore-feed-card-${collectionId}`}
          >
            <span data-marked={isEditorPick}>
              <span class={styles.title} dir="auto">
                {title}
              </span>
            </span>
            <span class={styles.meta}>{meta}</span>
            {description && (
              <span class={styles.description} dir="auto">
                {description}
              </span>
            )}
          </VarnelPressable>
          {booklist.books.length > 0 && <Books booklist={booklist} position={position} onOpenWork={onOpenWork} />}
          {booklist.recommendationReason && (
            <VarnelPressable class={styles.note} pressedScale={0.99} onTap={onTap} dir="auto">
              <strong>{isEditorPick ? text.categoryEditorNote : text.categoryCuratorNote}</strong>{' '}
              {booklist.recommendationReason}
            </VarnelPressable>
          )}
        </div>
      </VarnelCollectionPaper>
      {isEditorPick && (
        <RibbonCorner>
          <VarnelCornerRibbon label={text.categoryEditorPick} />
        </RibbonCorner>
      )}
    </div>
  )
}

const mostBooks = 4

/** What a phone gives the books, then what the card before had: to wait for its own would lay each card out twice. */
let usualWidth = windowSize.width.peek() - 72

function Books({ booklist, position, onOpenWork }: Omit<CollectionFeedCardProps, 'onTap'>) {
  const room = useRef<HTMLDivElement>(null)
  const width = useWidth(room, usualWidth)
  usualWidth = width
  const bookWidth = Math.min(120, Math.floor((width - 36) / mostBooks))
  const books = booklist.books.slice(0, mostBooks).map(({ workId, title, author, coverUrl }) => ({
    id: workId,
    title,
    coverUrl,
    coverTitle: title,
    semanticLabel: author.trim() ? VarnelSemantics.pair(title, author) : title,
  }))
  return (
    <div ref={room} class={styles.books}>
      {width > 0 && (
        <VarnelWoodShelf
          books={books}
          bookWidth={bookWidth}
          index={position}
          onTap={onOpenWork}
          keyPrefix={`explore-feed-book-${booklist.collectionId}-`}
        />
      )}
    </div>
  )
}
