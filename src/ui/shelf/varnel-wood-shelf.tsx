import { shelfGap } from './shelf-layout'
import { type VarnelShelfBook, VarnelShelfBookTile } from './varnel-shelf-book-tile'
import styles from './varnel-wood-shelf.module.css'
import { BoardLip, BoardTop, BookShadow, WallShadow } from './wood'

export interface VarnelWoodShelfProps {
  books: readonly VarnelShelfBook[]
  bookWidth: number
  /** The shelf's place in its page, counted from 0. */
  index: number
  onTap: (id: string, book: VarnelShelfBook) => void
  onLongPress?: (id: string) => void
  showSubtitle?: boolean
  /** Before each book's id in its tile's key. */
  keyPrefix: string
}

/** The board reaches a little beyond the row of books. */
const overhang = 8
/** A shift by the golden ratio never comes back to where it was. */
const grainShift = 0.381966

/** One board with a row of books. */
export function VarnelWoodShelf({
  books,
  bookWidth,
  index,
  onTap,
  onLongPress,
  showSubtitle,
  keyPrefix,
}: VarnelWoodShelfProps) {
  const phase = (index * grainShift) % 1
  return (
    <div class={styles.shelf} style={{ '--book-width': `${bookWidth}px` }} data-subtitles={showSubtitle}>
      <BoardTop phase={phase}>
        {books.map((book, place) => (
          <BookShadow key={book.id} start={place * (bookWidth + shelfGap) + overhang} width={bookWidth} touches />
        ))}
      </BoardTop>
      <div class={styles.row}>
        {books.map((book) => (
          <VarnelShelfBookTile
            key={book.id}
            data-key={keyPrefix + book.id}
            book={book}
            width={bookWidth}
            showSubtitle={showSubtitle}
            onTap={() => onTap(book.id, book)}
            onLongPress={onLongPress && (() => onLongPress(book.id))}
          />
        ))}
      </div>
      <WallShadow />
      <BoardLip phase={phase} />
    </div>
  )
}
