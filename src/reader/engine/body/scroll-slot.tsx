import type { ComponentChildren } from 'preact'
import { useEffect, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import type { ReaderPageAnchor } from '../values/page-anchor'
import type { ReaderTextPage } from '../values/text-page'
import { listenToEndPulls } from './end-pulls'
import { readerKeyStep } from './page-keys'
import styles from './scroll-slot.module.css'
import { type ReaderScrollGoal, ReaderScrollView } from './scroll-view'

/** A place to be shown. Whoever asks again gives another token. */
export interface ReaderScrollJump {
  readonly chapterId: string
  readonly anchor: ReaderPageAnchor
  readonly toEnd: boolean
  readonly token: number
}

export interface ReaderScrollState {
  readonly isAtScrollEnd: boolean
  /** The last jump that was followed. */
  readonly appliedJumpToken: number | null
}

interface ReaderScrollSlotProps {
  readonly page: ReaderTextPage
  readonly jump: ReaderScrollJump | null
  /** Whether words out of sight are held, for instance by a selection. */
  readonly holdsText: () => boolean
  readonly onAnchor: (anchor: ReaderPageAnchor) => void
  readonly onJumpState: (state: ReaderScrollState) => void
  readonly onNextPage: () => void
  readonly onPreviousPage: () => void
  readonly drawPage: (page: ReaderTextPage) => ComponentChildren
  /** Below the last words. */
  readonly children: ComponentChildren
}

/** A chapter as one scroll. It keeps its place in the text, and tells where that is. */
export function ReaderScrollSlot(props: ReaderScrollSlotProps) {
  const { page, jump, drawPage, children } = props
  const latest = useRef(props)
  latest.current = props
  const scroller = useRef<HTMLDivElement>(null)
  const above = useRef<HTMLDivElement>(null)
  const text = useRef<HTMLDivElement>(null)
  const below = useRef<HTMLDivElement>(null)
  const applied = useRef<number | null>(null)
  const place = useRef<ReaderPageAnchor | null>(null)

  const goal: ReaderScrollGoal | null =
    jump === null || jump.token === applied.current ? null : jump.toEnd ? 'end' : jump.anchor
  // The same chapter, laid out anew, goes on at the same words.
  const view = useMemo(() => new ReaderScrollView(page, goal ?? place.current), [page])
  const range = view.range.value
  const part = useMemo(() => view.part(range), [view, range])

  const frame = useRef(0)
  const report = () => {
    frame.current = 0
    if (!scroller.current?.clientHeight) return
    view.follow(!latest.current.holdsText())
    place.current = view.placeInView ?? place.current
    const { onJumpState, onAnchor } = latest.current
    onJumpState({ isAtScrollEnd: view.isAt(1), appliedJumpToken: applied.current })
    if (place.current) onAnchor(place.current)
  }
  const reportSoon = () => {
    frame.current ||= requestAnimationFrame(report)
  }

  useLayoutEffect(() => {
    view.settle({ scroller: scroller.current!, above: above.current!, text: text.current!, below: below.current! })
    reportSoon()
  }, [view, range])
  useLayoutEffect(() => {
    if (goal && view.goTo(goal)) applied.current = jump!.token
  }, [jump?.token, view])

  useEffect(() => {
    const resized = new ResizeObserver(reportSoon)
    resized.observe(scroller.current!)
    return () => {
      resized.disconnect()
      cancelAnimationFrame(frame.current)
    }
  }, [])
  const goBeyond = (end: 1 | -1) => (end > 0 ? latest.current.onNextPage() : latest.current.onPreviousPage())
  useEffect(() => listenToEndPulls(scroller.current!, { isAt: (end) => view.isAt(end), onPull: goBeyond }), [view])
  const pressKey = (event: KeyboardEvent) => {
    // Held down, a key stops at the end.
    const step = event.repeat ? 0 : readerKeyStep(event, null)
    if (step !== 0 && view.isAt(step)) goBeyond(step)
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keys scroll it, as they do everywhere.
    <div ref={scroller} class={styles.scroller} tabIndex={-1} onScroll={reportSoon} onKeyDown={pressKey}>
      <div class={styles.column} style={{ width: `${page.layoutSpec.width}px` }}>
        <div ref={above} />
        <div ref={text}>{drawPage(part)}</div>
        <div ref={below} />
        {children}
      </div>
    </div>
  )
}
