import type { ComponentChildren } from 'preact'
import { useRef } from 'preact/hooks'
import { windowSize } from '../../platform/screen'
import { useWidth } from '../layout/use-width'
import { railBookWidth, shelfGap } from './shelf-layout'
import { type VarnelShelfBook, VarnelShelfBookTile } from './varnel-shelf-book-tile'
import styles from './varnel-wood-shelf-rail.module.css'
import { BoardLip, BoardTop, BookShadow } from './wood'

export interface VarnelWoodShelfRailProps {
  books: readonly VarnelShelfBook[]
  onOpen: (id: string, book: VarnelShelfBook) => void
  /** What stands on a board without books, given the width of one. */
  emptySlot?: (width: number) => ComponentChildren
  /** At both ends of the rail, in pixels. */
  padding: number
  keyPrefix: string
}

/** One board across the page; the books slide along it. */
export function VarnelWoodShelfRail({ books, onOpen, emptySlot, padding, keyPrefix }: VarnelWoodShelfRailProps) {
  const rail = useRef<HTMLDivElement>(null)
  // On phones it is as wide as the window. Without a width, what stands below would begin in its place for a frame.
  const bookWidth = railBookWidth(useWidth(rail, windowSize.width.peek()), padding)
  const isEmpty = books.length === 0 && emptySlot !== undefined
  return (
    <div ref={rail} class={styles.rail} style={{ '--book-width': `${bookWidth}px`, '--rail-padding': `${padding}px` }}>
      {bookWidth > 0 && (
        <>
          <BoardTop />
          {isEmpty ? (
            <div class={styles.slot}>{emptySlot(bookWidth)}</div>
          ) : (
            <div class={styles.scroller}>
              <div class={styles.row}>
                <div class={styles.shadows}>
                  {books.map((book, place) => (
                    <BookShadow
                      key={book.id}
                      start={place * (bookWidth + shelfGap) + padding}
                      width={bookWidth}
                      isSoft
                    />
                  ))}
                </div>
                {books.map((book) => (
                  <VarnelShelfBookTile
                    key={book.id}
                    data-key={keyPrefix + book.id}
                    book={book}
                    width={bookWidth}
                    onTap={() => onOpen(book.id, book)}
                  />
                ))}
              </div>
            </div>
          )}
          <BoardLip />
        </>
      )}
    </div>
  )
}
