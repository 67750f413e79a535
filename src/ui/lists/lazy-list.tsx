import type { ComponentChildren, VNode } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import styles from './lazy-list.module.css'
import { useNearView } from './use-near-view'

/** Rows that come and go together. */
const blockLength = 2

export interface LazyListProps {
  count: number
  /** One row, with a key. */
  row: (index: number) => ComponentChildren
  /** Between the rows, in pixels. */
  gap?: number
  /** Each row is one of the things that the list is of; screen readers count them. */
  isOfItems?: boolean
  /** Enough rows to fill any screen, for the page's first frame. */
  rowsAtFirst?: number
}

/** A list of any length, of which only the rows near the reader exist. Rows should be about equally high. */
export function LazyList({ count, row, gap = 0, isOfItems = false, rowsAtFirst = 12 }: LazyListProps) {
  const list = useRef<HTMLDivElement>(null)
  const blocks = Array.from({ length: Math.ceil(count / blockLength) }, (_, block) => block * blockLength)

  // Rows that were never built count as high as the first ones.
  useLayoutEffect(() => {
    const first = list.current!.firstElementChild
    if (!first) return
    const height = (first.getBoundingClientRect().height + gap) / Math.min(count, blockLength)
    list.current!.style.setProperty('--row-height', `${height}px`)
  }, [count, gap])

  return (
    <div ref={list} role={isOfItems ? 'list' : undefined} style={{ '--row-gap': `${gap}px` }}>
      {blocks.map((start) => (
        <Block
          key={start}
          start={start}
          end={Math.min(start + blockLength, count)}
          row={isOfItems ? (index) => asItem(row(index), index) : row}
          isNearAtFirst={start < rowsAtFirst}
        />
      ))}
    </div>
  )
}

// biome-ignore lint/a11y/useSemanticElements: between the list and its items stand the blocks.
const Item = ({ children }: { readonly children: ComponentChildren }) => <div role="listitem">{children}</div>

const asItem = (row: ComponentChildren, index: number) => <Item key={(row as VNode | null)?.key ?? index}>{row}</Item>

interface BlockProps extends Pick<LazyListProps, 'row'> {
  start: number
  end: number
  isNearAtFirst: boolean
}

function Block({ start, end, row, isNearAtFirst }: BlockProps) {
  const block = useRef<HTMLDivElement>(null)
  const { isNear, height } = useNearView(block, { isNearAtFirst, staysCovered: true })
  const unseen = `calc(${end - start} * var(--row-height, 0px) - var(--row-gap))`
  return (
    <div
      ref={block}
      class={styles.block}
      style={{ height: isNear ? undefined : height === null ? unseen : `${height}px` }}
    >
      {isNear && Array.from({ length: end - start }, (_, place) => row(start + place))}
    </div>
  )
}
