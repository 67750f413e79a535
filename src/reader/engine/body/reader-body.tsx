import type { ReadonlySignal } from '@preact/signals'
import type { ComponentChildren, TargetedMouseEvent } from 'preact'
import { useCallback, useRef } from 'preact/hooks'
import type { ReaderFootnote, ReaderInlineAnnotation, ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import type { TextDirection } from '../../look/text-style'
import type { ReaderPageActions } from '../page/page-actions'
import type { ReaderSelectionMenuActions } from '../selection/menu-actions'
import type { ReaderSelection } from '../selection/reader-selection'
import { ReaderSelectionScope } from '../selection/selection-scope'
import type { ReaderTextSelection } from '../selection/text-selection'
import type { ReaderExplainMark } from '../values/explain-mark'
import type { ReaderHighlightMark } from '../values/highlight-mark'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderTextPage } from '../values/text-page'
import { type ReaderBodyLook, useReaderBodyMetrics } from './body-metrics'
import { drawReaderSlot, isReaderScrollPage } from './body-slot'
import { useReaderPageKeys } from './page-keys'
import { PagerView } from './pager-view'
import styles from './reader-body.module.css'
import type { ReaderPager } from './reader-pager'
import type { ReaderScrollPlace } from './scroll-place'
import type { ReaderScrollJump, ReaderScrollState } from './scroll-slot'
import { readerTapZone } from './tap-zone'

type OfChapter<T> = (chapterId: string) => T

/**
 * The owner holds all state. Its lookups read signals, and are the same functions each time: then only what shows
 * something that changed is drawn again, and nothing when a page turns.
 */
export interface ReaderBodyProps extends ReaderBodyLook, ReaderPageActions {
  readonly pager: ReaderPager
  readonly selection: ReaderSelection
  readonly pageCount: number
  /** None for a page that isn't laid out yet. */
  readonly pageAt: (index: number) => ReaderTextPage | null
  readonly isUnseen?: ReadonlySignal<boolean>
  /** Stands where the first page will, until that is there. Left out where pages have no title. */
  readonly comingTitle?: string | null
  /** Of the book, where it is known. */
  readonly readingDirection?: TextDirection | null
  readonly annotationsFor: OfChapter<readonly ReaderInlineAnnotation[]>
  readonly footnotesFor: OfChapter<readonly ReaderFootnote[]>
  readonly termMarksFor?: OfChapter<readonly ReaderTermMark[]>
  readonly explainMarksFor?: OfChapter<readonly ReaderExplainMark[]>
  readonly highlightMarksFor?: OfChapter<readonly ReaderHighlightMark[]>
  readonly retranslatedParagraphsOf?: OfChapter<ReadonlySet<number>>
  readonly commentCounts?: ReadonlyMap<string, number>
  /** Stands below a chapter's last words in the place of the usual mark. */
  readonly chapterEndFooter?: (page: ReaderTextPage) => ComponentChildren
  readonly selectionActions?: (selection: ReaderTextSelection) => ReaderSelectionMenuActions
  /** Told after each drawing: most often they are the same as before. */
  readonly onMetrics: (metrics: ReaderTextMetrics) => void
  readonly onPageChanged: (index: number) => void
  readonly onPreviousPage: () => void
  readonly onNextPage: () => void
  readonly onToggleChrome: () => void
  /** While chapters are read as scrolls. */
  readonly scrollJump?: ReaderScrollJump | null
  readonly onScrollAnchor?: (index: number, place: ReaderScrollPlace) => void
  readonly onScrollJumpState?: (index: number, state: ReaderScrollState) => void
}

/** Holds the pages of a book and lets the reader move: page by page, or with each chapter as one scroll. */
export function ReaderBody(props: ReaderBodyProps) {
  const { pager, selection, pageCount, readingOptions, onPreviousPage, onNextPage } = props
  const root = useRef<HTMLDivElement>(null)
  const pageInView = props.pageAt(pager.index.value)
  // Pages of the other kind stay until the new ones are laid out.
  const isScroll = pageInView ? isReaderScrollPage(pageInView) : readingOptions.pageTurn === 'scroll'
  const direction = props.readingDirection ?? VarnelTypographyState.locale.value.direction
  useReaderBodyMetrics(root, props, props.onMetrics)
  // A scroll has keys of its own.
  useReaderPageKeys(root, isScroll ? null : direction, props)

  // A chapter that is put beside the others draws none of their pages again.
  const body = useUnchanged({ ...props, pageCount: 0 })
  const drawSlot = useCallback(
    (page: ReaderTextPage | null, index: number) => drawReaderSlot(page, index, body),
    [body],
  )

  const zoneOf = ({ currentTarget, clientX }: TargetedMouseEvent<HTMLDivElement>) => {
    const { left, width } = currentTarget.getBoundingClientRect()
    return isScroll ? 'chrome' : readerTapZone(clientX - left, width, direction)
  }
  const press = (event: TargetedMouseEvent<HTMLDivElement>) => {
    // Quick clicks turn several pages. The browser would take them for a wish to select a word of a page on its way.
    if (event.detail > 1 && zoneOf(event) !== 'chrome') event.preventDefault()
  }
  const tap = (event: TargetedMouseEvent<HTMLDivElement>) => {
    if ((event.target as Element).closest('a, button')) return
    const zone = zoneOf(event)
    if (zone === 'chrome') props.onToggleChrome()
    else if (zone === 'next') onNextPage()
    else onPreviousPage()
  }
  const changePage = (index: number) => {
    selection.clearIfAny()
    props.onPageChanged(index)
  }

  return (
    <div class={styles.body}>
      <ReaderSelectionScope selection={selection} actionsOf={props.selectionActions}>
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: keys are heard wherever the focus is. */}
        {/* biome-ignore lint/a11y/noStaticElementInteractions: each page has buttons for screen readers. */}
        <div ref={root} class={styles.pages} onMouseDown={press} onClick={tap}>
          <PagerView
            key={isScroll ? 'scroll' : 'slide'}
            pager={pager}
            pageCount={pageCount}
            isVertical={isScroll}
            direction={direction}
            pageAt={props.pageAt}
            drawSlot={drawSlot}
            wholeOf={chapterOf}
            isUnseen={props.isUnseen}
            onPageChanged={changePage}
            onPreviousPage={onPreviousPage}
            onNextPage={onNextPage}
          />
        </div>
      </ReaderSelectionScope>
    </div>
  )
}

const chapterOf = ({ chapterId }: ReaderTextPage) => chapterId

/** The same object for as long as all in it is the same. */
function useUnchanged<T extends object>(value: T): T {
  const last = useRef(value)
  const keys = Object.keys({ ...last.current, ...value }) as (keyof T)[]
  if (keys.some((key) => last.current[key] !== value[key])) last.current = value
  return last.current
}
