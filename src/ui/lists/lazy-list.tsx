import type { ComponentChildren, VNode } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import styles from './lazy-list.module.css'
import { useNearView } from './use-near-view'

/** Far from the reader so many rows are one empty box, since a frame looks at every box that there is. */
const groupLength = 64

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
  const heights = useRef<Heights>(new Map())

  // Rows that were never built count as high as the first ones.
  useLayoutEffect(() => {
    const first = list.current!.firstElementChild?.firstElementChild
    if (!first) return
    list.current!.style.setProperty('--row-height', `${first.getBoundingClientRect().height + gap}px`)
  }, [count, gap])

  const block = (start: number, end: number, content: BlockProps['content']) => (
    <Block
      key={start}
      start={start}
      end={end}
      heights={heights.current}
      isNearAtFirst={start < rowsAtFirst}
      content={content}
    />
  )
  const single = (index: number) => block(index, index + 1, () => (isOfItems ? asItem(row(index), index) : row(index)))
  const group = (start: number) => {
    const length = Math.min(groupLength, count - start)
    return block(start, start + length, () => Array.from({ length }, (_, place) => single(start + place)))
  }
  return (
    <div ref={list} role={isOfItems ? 'list' : undefined} style={{ '--row-gap': `${gap}px` }}>
      {Array.from({ length: Math.ceil(count / groupLength) }, (_, place) => group(place * groupLength))}
    </div>
  )
}

// biome-ignore lint/a11y/useSemanticElements: between the list and its items stand the blocks.
const Item = ({ children }: { readonly children: ComponentChildren }) => <div role="listitem">{children}</div>

const asItem = (row: ComponentChildren, index: number) => <Item key={(row as VNode | null)?.key ?? index}>{row}</Item>

/** How high boxes were when they were last seen, by their rows: a box may be gone together with those around it. */
type Heights = Map<string, number>

interface BlockProps {
  readonly start: number
  readonly end: number
  readonly heights: Heights
  readonly isNearAtFirst: boolean
  readonly content: () => ComponentChildren
}

function Block({ start, end, heights, isNearAtFirst, content }: BlockProps) {
  const block = useRef<HTMLDivElement>(null)
  const name = `${start} ${end}`
  const isNear = useNearView(block, {
    isNearAtFirst: isNearAtFirst && !heights.has(name),
    staysCovered: true,
    onLeft: (height) => heights.set(name, height),
  })
  const height = heights.get(name)
  const unseen = `calc(${end - start} * var(--row-height) - var(--row-gap))`
  return (
    <div
      ref={block}
      class={styles.block}
      style={{ height: isNear ? undefined : height === undefined ? unseen : `${height}px` }}
    >
      {isNear && content()}
    </div>
  )
}
