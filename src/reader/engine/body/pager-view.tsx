import { useLayoutEffect, useMemo, useReducer, useRef } from 'preact/hooks'
import { inSpareFrame } from '../../../platform/spare-frames'
import type { TextDirection } from '../../look/text-style'
import { dragPages } from './page-drag'
import { PageStrip } from './page-strip'
import styles from './pager-view.module.css'
import { PreparedSlots, type SlotSource } from './prepared-slots'
import type { ReaderPager } from './reader-pager'
import { SleepingPages } from './sleeping-pages'

interface PagerViewProps<Page> extends SlotSource<Page> {
  readonly pager: ReaderPager
  readonly pageCount: number
  /** Pages follow each other downwards. */
  readonly isVertical: boolean
  /** Left out, fingers turn only pages that lie side by side: the others scroll. */
  readonly turnsByFinger?: boolean
  readonly direction: TextDirection
  readonly onPageChanged: (index: number) => void
  readonly onPreviousPage: () => void
  readonly onNextPage: () => void
}

/** The pages of a reader, of which one is in view. */
export function PagerView<Page>(props: PagerViewProps<Page>) {
  const { pager, isVertical, turnsByFinger = !isVertical } = props
  const root = useRef<HTMLDivElement>(null)
  const strip = useRef<HTMLDivElement>(null)
  const latest = useRef(props)
  latest.current = props
  const [, redraw] = useReducer((count: number) => count + 1, 0)

  // Read for the sake of being drawn again; all else counts in places.
  pager.index.value
  props.isUnseen?.value
  const prepared = useMemo(() => new PreparedSlots<Page>(pager), [pager])
  const slots = prepared.list(props)
  // What belongs to the page in view changes when it has come to rest.
  const resting = useRef({ place: pager.place, direction: props.direction })
  const isMoving = pager.isMoving.value
  if (!isMoving) resting.current = { place: pager.place, direction: props.direction }
  const { place: inView, direction } = resting.current

  useLayoutEffect(() => {
    const side = direction === 'rtl' ? -1 : 1
    const showing = (place: number) =>
      isVertical ? `translateY(${-100 * place}%)` : `translateX(${-100 * side * place}%)`
    const leave = pager.enter({
      strip: new PageStrip(strip.current!, showing, pager.place),
      pageCount: () => latest.current.pageCount,
      onTurn: (index) => latest.current.onPageChanged(index),
    })
    const letGo =
      turnsByFinger &&
      dragPages(root.current!, pager, {
        side: isVertical ? 1 : side,
        isVertical,
        onPullBefore: () => latest.current.onPreviousPage(),
        onPullBehind: () => latest.current.onNextPage(),
      })
    return () => {
      if (letGo) letGo()
      leave()
    }
  }, [pager, isVertical, turnsByFinger, direction])

  useLayoutEffect(() => {
    const prepare = () => {
      if (prepared.prepareNext(latest.current, latest.current.pageCount)) redraw(0)
    }
    if (!isMoving) return inSpareFrame(prepare)
    // What would be seen as a gap can't wait for its turn.
    const frame = requestAnimationFrame(prepare)
    return () => cancelAnimationFrame(frame)
  })

  const sleeping = useRef<SleepingPages | null>(null)
  useLayoutEffect(() => {
    const pages = new SleepingPages(strip.current!, pager)
    sleeping.current = pages
    return () => pages.close()
  }, [pager])
  const slotInView = useRef<HTMLElement | null>(null)
  useLayoutEffect(() => {
    const left = slotInView.current
    slotInView.current = strip.current!.querySelector<HTMLElement>(':scope > :not([inert])')
    if (left?.isConnected) sleeping.current!.leave(left)
    sleeping.current!.wakeSeen()
  }, [inView])

  // The browser doesn't know of this scrolling. What floats beside words of the page follows it all the same.
  useLayoutEffect(() => {
    let frame = 0
    const tell = () => {
      sleeping.current!.wakeSeen()
      root.current!.dispatchEvent(new Event('scroll'))
      if (isMoving) frame = requestAnimationFrame(tell)
    }
    tell()
    return () => cancelAnimationFrame(frame)
  }, [isMoving])

  // Whoever reads with keys, or has the page read out, goes on at the top of the new page. A scroll needs the focus for keys.
  const pageInView = pager.indexAt(inView)
  const isLaidOut = props.pageAt(pageInView) !== null
  const scrolls = isVertical && !turnsByFinger
  useLayoutEffect(() => {
    const focused = document.activeElement
    if (!root.current!.contains(focused) && !(scrolls && focused?.contains(root.current))) return
    const page = root.current!.querySelector<HTMLElement>(`.${styles.slot}:not([inert]) > *`)
    if (!page) return
    page.tabIndex = -1
    page.focus({ preventScroll: true })
  }, [pageInView, isLaidOut])

  return (
    <div
      ref={root}
      class={styles.pager}
      dir={direction}
      data-turns={isVertical ? 'down' : 'across'}
      data-by-finger={turnsByFinger}
    >
      <div ref={strip} class={styles.strip}>
        {slots.map(({ place, content }) => (
          <div
            key={place}
            class={styles.slot}
            data-place={place}
            style={{ [isVertical ? 'insetBlockStart' : 'insetInlineStart']: `${100 * place}%` }}
            inert={place !== inView}
          >
            {content}
          </div>
        ))}
      </div>
    </div>
  )
}
