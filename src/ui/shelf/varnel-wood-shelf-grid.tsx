import { useRef } from 'preact/hooks'
import { useWidth } from '../layout/use-width'
import { LazyList } from '../lists/lazy-list'
import { shelfBookWidth, shelfColumns } from './shelf-layout'
import type { VarnelShelfBook } from './varnel-shelf-book-tile'
import { VarnelWoodShelf, type VarnelWoodShelfProps } from './varnel-wood-shelf'

export interface VarnelWoodShelfGridProps extends Omit<VarnelWoodShelfProps, 'bookWidth' | 'index'> {
  readonly books: readonly VarnelShelfBook[]
}

/** Books on as many shelves as they need. */
export function VarnelWoodShelfGrid({ books, ...shelves }: VarnelWoodShelfGridProps) {
  const grid = useRef<HTMLDivElement>(null)
  const width = useWidth(grid)
  const columns = shelfColumns(width)
  const shelf = (index: number) => (
    <VarnelWoodShelf
      {...shelves}
      key={index}
      index={index}
      books={books.slice(index * columns, (index + 1) * columns)}
      bookWidth={shelfBookWidth(width)}
    />
  )
  return (
    <div ref={grid}>
      {width > 0 && (
        <LazyList key={width} count={Math.ceil(books.length / columns)} row={shelf} gap={32} rowsAtFirst={4} />
      )}
    </div>
  )
}
