import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks'
import { reducedMotion } from '../../../platform/motion-preference'
import { splitChapterTitle } from '../../../text/chapter-title'
import { VarnelReaderDirectoryText } from '../../../text/groups/reader/directory-text'
import { VarnelReaderSearchText } from '../../../text/groups/reader/search-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { Later } from '../../../ui/layout/later'
import { VarnelScrollbar } from '../../../ui/page/varnel-scrollbar'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import styles from './directory-list.module.css'
import { DirectoryRow } from './directory-row'
import {
  isDirectoryGroup,
  type ReaderDirectoryEntry,
  type ReaderDirectoryRow,
  readerDirectoryRows,
} from './directory-rows'
import { DirectorySummary } from './directory-summary'
import { JumpCapsule } from './jump-capsule'
import { useRowWindow } from './row-window'

const rowHeight = 56

export interface ReaderDirectoryListProps {
  /** In reading order, each behind what it lies inside of. */
  readonly entries: readonly ReaderDirectoryEntry[]
  readonly currentId: string | null
  /** Told of a chapter, or of something inside one. */
  readonly onSelect: (id: string) => void
  /** Above the list while nobody searches. */
  readonly header?: ComponentChildren
  /** Searches the text itself; without it there is no button for that. */
  readonly onSearchWork?: () => void
  readonly isMuted?: (id: string) => boolean
}

/** Where a row stands; a chapter that begins its volume is shown with the volume's heading. */
function rowToShow(rows: readonly ReaderDirectoryRow[], id: string | null): number {
  const row = id === null ? -1 : rows.findIndex((row) => row.id === id)
  const above = rows[row - 1]
  return above && isDirectoryGroup(above) ? row - 1 : row
}

/** A table of contents of any length, in which chapters are found by number or title. */
export function ReaderDirectoryList(props: ReaderDirectoryListProps) {
  const { entries, currentId, onSelect, isMuted } = props
  const text = useText(VarnelReaderDirectoryText)
  const query = useSignal('')
  const isSearching = query.value.trim() !== ''
  const [isAscending, setIsAscending] = useState(true)
  const rows = useMemo(
    () => readerDirectoryRows(entries, { query: query.value, isAscending }),
    [entries, query.value, isAscending],
  )
  const scroller = useRef<HTMLDivElement>(null)
  const firstRow = useMemo(() => Math.max(rowToShow(rows, currentId), 0), [])
  const { start, end, inView } = useRowWindow(scroller, rowHeight, firstRow)
  const digits = useMemo(
    () => String(entries.reduce((highest, { number }) => Math.max(highest, number), 10)).length,
    [entries],
  )

  const locate = (isSmooth: boolean) => {
    const [list, row] = [scroller.current!, rowToShow(rows, currentId)]
    if (row < 0) return
    const top = row * rowHeight
    // A long way would only flicker past.
    const isNear = Math.abs(top - list.scrollTop) < 4 * list.clientHeight
    list.scrollTo({ top, behavior: isSmooth && isNear && !reducedMotion.peek() ? 'smooth' : 'instant' })
  }
  // A search begins at its first hit; without one, the reader is where they read.
  const isMeasured = inView > 0
  useLayoutEffect(() => {
    if (isSearching) scroller.current!.scrollTop = 0
    else if (isMeasured) locate(false)
  }, [isSearching ? query.value : null, isMeasured])

  const draw = useCallback(
    (row: ReaderDirectoryRow) => (
      <DirectoryRow
        row={row}
        isCurrent={row.id === currentId}
        isMuted={isMuted?.(row.id) ?? false}
        onSelect={onSelect}
      />
    ),
    [currentId, isMuted, onSelect],
  )

  const count = isSearching
    ? text.searchCount(rows.filter((row) => !isDirectoryGroup(row)).length)
    : text.count(entries.filter(({ parentId, number }) => parentId === null && number > 0).length)
  const leadsToEnds = isMeasured && rows.length > 2 * inView
  const labelAtTop = () => {
    const row = rows[Math.min(Math.floor(scroller.current!.scrollTop / rowHeight), rows.length - 1)]
    if (!row) return ''
    if (isDirectoryGroup(row)) return row.groupTitle
    const { rest } = splitChapterTitle(row.title)
    return row.number > 0 && row.parentId === null && rest
      ? text.chapterTitle({ chapter: row.number, title: rest })
      : row.title
  }

  return (
    <div class={styles.directory}>
      <div class={styles.head}>
        {props.onSearchWork && !isSearching && (
          <div class={styles.searchWork}>
            <VarnelButton
              variant="neutral"
              size="small"
              leadingIcon="search"
              label={useText(VarnelReaderSearchText).title}
              onPressed={props.onSearchWork}
              data-key="reader-directory-content-search"
            />
          </div>
        )}
        <VarnelInput
          text={query}
          hint={text.searchHint}
          textInputAction="search"
          autocorrect={false}
          leading={<VarnelIcon name="search" size={18} color="currentColor" />}
          trailing={
            query.value !== '' && (
              <VarnelButton
                variant="plain"
                size="small"
                leadingIcon="close"
                semanticLabel={text.clearSearch}
                onPressed={() => {
                  query.value = ''
                }}
                data-key="reader-directory-clear"
              />
            )
          }
          data-key="reader-directory-search"
        />
        {!isSearching && props.header}
        <DirectorySummary
          countText={count}
          isAscending={isAscending}
          onLocate={() => locate(true)}
          onToggleSort={() => setIsAscending(!isAscending)}
        />
      </div>
      <VarnelScrollbar scroller={scroller} showThumb={rows.length > 3 * inView} labelBuilder={labelAtTop}>
        <div ref={scroller} class={styles.scroller} data-below-buttons={leadsToEnds} data-key="reader-directory-rows">
          {rows.length === 0 ? (
            <VarnelPageState compact drawing="shelf" title={entries.length > 0 ? text.searchEmpty : text.empty} />
          ) : (
            <Rows rows={rows} start={start} end={end} digits={digits} draw={draw} />
          )}
        </div>
        {leadsToEnds && (
          <Later isSeen={false}>
            <JumpCapsule scroller={scroller} rowCount={rows.length} />
          </Later>
        )}
      </VarnelScrollbar>
    </div>
  )
}

interface RowsProps {
  readonly rows: readonly ReaderDirectoryRow[]
  readonly start: number
  readonly end: number
  /** Of the longest number. */
  readonly digits: number
  readonly draw: (row: ReaderDirectoryRow) => ComponentChildren
}

/** The rows near the reader, each at its place in the whole list. */
function Rows({ rows, start, end, digits, draw }: RowsProps) {
  const [focused, setFocused] = useState(-1)
  const drawn = rows.slice(start, end).map((_, place) => start + place)
  // What holds the focus stays, or the keyboard would lose its place.
  if (rows[focused] && (focused < start || focused >= end)) drawn.push(focused)

  const move = (event: KeyboardEvent) => {
    const step = { ArrowUp: -1, ArrowDown: 1 }[event.key]
    if (!step) return
    event.preventDefault()
    const list = event.currentTarget as HTMLElement
    list.querySelector<HTMLElement>(`[aria-posinset="${focused + step + 1}"] > button`)?.focus()
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: only some of its items exist at a time.
    <div
      role="list"
      class={styles.rows}
      style={{ height: `${rows.length * rowHeight}px`, '--number-width': `${digits}ch` }}
      onKeyDown={move}
      onFocusOut={() => setFocused(-1)}
    >
      {drawn.map((place) => (
        <Place
          key={rows[place]!.id}
          row={rows[place]!}
          place={place}
          count={rows.length}
          draw={draw}
          onFocused={setFocused}
        />
      ))}
    </div>
  )
}

interface PlaceProps extends Pick<RowsProps, 'draw'> {
  readonly row: ReaderDirectoryRow
  readonly place: number
  readonly count: number
  readonly onFocused: (place: number) => void
}

/** A row that stays as it is while others come and go. */
const Place = ({ row, place, count, draw, onFocused }: PlaceProps) =>
  useMemo(
    () => (
      // biome-ignore lint/a11y/useSemanticElements: only some of the list's items exist at a time.
      <div
        role="listitem"
        aria-setsize={count}
        aria-posinset={place + 1}
        class={styles.place}
        style={{ top: `${place * rowHeight}px`, height: `${rowHeight}px` }}
        onFocusIn={() => onFocused(place)}
      >
        {draw(row)}
      </div>
    ),
    [row, place, count, draw, onFocused],
  )
