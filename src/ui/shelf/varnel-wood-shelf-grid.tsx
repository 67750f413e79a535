import { useRef } from 'preact/hooks'
import { useWidth } from '../lists/use-width'
import { shelfBookWidth, shelfColumns } from './shelf-layout'
import type { VarnelShelfBook } from './varnel-shelf-book-tile'
import { VarnelWoodShelf } from './varnel-wood-shelf'
import styles from './varnel-wood-shelf-grid.module.css'

export interface VarnelWoodShelfGridProps {
  books: readonly VarnelShelfBook[]
  onTap: (id: string) => void
  keyPrefix: string
}

/** Books on as many shelves as they need. */
export function VarnelWoodShelfGrid({ books, onTap, keyPrefix }: VarnelWoodShelfGridProps) {
  const grid = useRef<HTMLDivElement>(null)
  const width = useWidth(grid)
  const columns = shelfColumns(width)
  const shelves = width === 0 ? 0 : Math.ceil(books.length / columns)
  return (
    <div ref={grid} class={styles.grid}>
      {Array.from({ length: shelves }, (_, index) => (
        <VarnelWoodShelf
          key={index}
          index={index}
          books={books.slice(index * columns, (index + 1) * columns)}
          bookWidth={shelfBookWidth(width)}
          onTap={onTap}
          keyPrefix={keyPrefix}
        />
      ))}
    </div>
  )
}
