import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { ReaderPageAnchor } from '../values/page-anchor'
import type { ReaderTextPage } from '../values/text-page'
import type { ReaderPageTurns } from './page-keys'
import { type PlaceholderProps, ReaderPagePlaceholder } from './page-placeholder'
import { isScrolledTo, useScrollEnds } from './scroll-ends'
import type { ReaderScrollPlace } from './scroll-place'
import type { ReaderScrollGoal } from './scroll-sections'
import styles from './scroll-slot.module.css'
import { ReaderScrollView } from './scroll-view'

/** A place to be shown. Whoever asks again gives another token. */
export interface ReaderScrollJump {
  readonly chapterId: string
  readonly anchor: ReaderScrollPlace
  readonly toEnd: boolean
  readonly token: number
}

export interface ReaderScrollState {
  readonly isAtScrollEnd: boolean
  /** The last jump that was followed. */
  readonly appliedJumpToken: number | null
}

interface ReaderScrollSlotProps extends ReaderPageTurns {
  readonly page: ReaderTextPage
  readonly jump: ReaderScrollJump | null
  /** Whether words out of sight are held, for instance by a selection. */
  readonly holdsText: () => boolean
  readonly onAnchor: (anchor: ReaderScrollPlace) => void
  readonly onJumpState: (state: ReaderScrollState) => void
  readonly drawPage: (page: ReaderTextPage) => ComponentChildren
  /** Below the last words. */
  readonly children: ComponentChildren
}

interface Memory {
  jumpToken: number | null
  place: ReaderScrollPlace | null
  scrollTop: number
  /** Where the words came to stand without the reader's doing. Nobody is told of it. */
  pushedTo: ReaderScrollPlace | null
}

/**
 * Whether what lies below the words now ends above the place where the reader was: comments that came took less room.
 * Words that are drawn only now may have moved the end a little once more.
 */
function hasGotShorter({ scrollTop, scrollHeight, clientHeight }: Element, before: number): boolean {
  const end = scrollHeight - clientHeight
  return before > end + 1 && scrollTop > end - clientHeight / 2
}

/** A chapter as one scroll. It keeps its place in the text, and tells where that is. */
export function ReaderScrollSlot(props: ReaderScrollSlotProps) {
  const { page, jump, drawPage, children } = props
  const scroller = useRef<HTMLDivElement>(null)
  const memory = useRef<Memory>({ jumpToken: null, place: null, scrollTop: 0, pushedTo: null })

  const goal: ReaderScrollGoal | null =
    jump === null || jump.token === memory.current.jumpToken ? null : jump.toEnd ? 'end' : jump.anchor
  // The same chapter, laid out anew, goes on at the same words.
  const view = useMemo(() => new ReaderScrollView(page, goal ?? memory.current.place), [page])
  const range = view.range.value
  const part = useMemo(() => view.part(range), [view, range])
  const latest = useRef({ props, view })
  latest.current = { props, view }

  const frame = useRef(0)
  const report = () => {
    frame.current = 0
    // Not while another page covers this one.
    if (!scroller.current?.clientHeight) return
    const { props, view } = latest.current
    view.follow(!props.holdsText())
    const place = view.placeInView
    const { current } = memory
    current.place = place ?? current.place
    if (hasGotShorter(scroller.current, current.scrollTop)) current.pushedTo = place
    current.scrollTop = scroller.current.scrollTop
    props.onJumpState({ isAtScrollEnd: view.isAt(1), appliedJumpToken: current.jumpToken })
    if (!place || (current.pushedTo && ReaderPageAnchor.isSame(current.pushedTo, place))) return
    current.pushedTo = null
    props.onAnchor(place)
  }
  const reportSoon = () => {
    frame.current ||= requestAnimationFrame(report)
  }

  useLayoutEffect(() => view.settle(scroller.current!), [view, range])
  useLayoutEffect(() => {
    if (!goal || !view.goTo(goal)) return
    memory.current.jumpToken = jump!.token
    memory.current.pushedTo = null
  }, [jump?.token, view])
  // Each time: the owner may not have listened before, for want of being at this chapter.
  useLayoutEffect(reportSoon)

  useLayoutEffect(() => {
    const resized = new ResizeObserver(reportSoon)
    resized.observe(scroller.current!)
    return () => {
      resized.disconnect()
      cancelAnimationFrame(frame.current)
    }
  }, [])
  const pressKey = useScrollEnds(scroller, (end) => view.isAt(end), props)

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keys scroll it, as they do everywhere.
    <div ref={scroller} class={styles.scroller} onScroll={reportSoon} onKeyDown={pressKey}>
      <div class={styles.column} style={{ width: `${page.layoutSpec.width}px` }}>
        {/* The empty ones stand for what isn't mounted above and below. */}
        <div />
        <div>{drawPage(part)}</div>
        <div />
        {children}
      </div>
    </div>
  )
}

/** Stands in the place of a chapter that will be a scroll: nobody has to wait for it to go on to the next one. */
export function ReaderScrollPlaceholder({ body }: PlaceholderProps) {
  const scroller = useRef<HTMLDivElement>(null)
  const pressKey = useScrollEnds(scroller, (end) => isScrolledTo(end, scroller.current!), body)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keys scroll it, as they do everywhere.
    <div ref={scroller} class={styles.scroller} onKeyDown={pressKey}>
      <ReaderPagePlaceholder body={body} />
    </div>
  )
}
