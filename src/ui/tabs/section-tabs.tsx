import { useLayoutEffect, useRef } from 'preact/hooks'
import { scrollerAround } from '../layout/scroller-around'
import { useRevealedTab } from './reveal-tab'
import styles from './section-tabs.module.css'
import { Tab, TabList } from './tab-list'
import type { TabsProps } from './varnel-tabs'

/** Puts the stroke under the selected label. It slides when another tab was chosen, not when the row was laid out anew. */
function useInkStroke(index: number, count: number) {
  const stroke = useRef<SVGSVGElement>(null)
  const shown = useRef({ index, count: -1 })
  const place = (isMoving: boolean) => {
    const label = stroke.current?.parentElement?.querySelectorAll<HTMLElement>(`.${styles.label}`)[shown.current.index]
    if (!stroke.current || !label) return
    const row = stroke.current.parentElement!.getBoundingClientRect()
    const { left, width, bottom } = label.getBoundingClientRect()
    stroke.current.style.transitionDuration = isMoving ? '' : '0s'
    stroke.current.style.translate = `${left + width / 2 - row.left - 9}px ${bottom - row.top}px`
  }
  useLayoutEffect(() => {
    const { count: before } = shown.current
    shown.current = { index, count }
    if (before >= 0) place(before === count)
  }, [index, count])
  // Places it for the first time as well.
  useLayoutEffect(() => {
    const relaid = new ResizeObserver(() => place(false))
    relaid.observe(stroke.current!.parentElement!)
    return () => relaid.disconnect()
  }, [])
  return stroke
}

function pinnedAround(tabs: Element): HTMLElement | null {
  let around = tabs.parentElement
  while (around && getComputedStyle(around).position !== 'sticky') around = around.parentElement
  return around
}

/**
 * Tabs often stay pinned at the top while the page scrolls under them. A page that was scrolled past them goes back to
 * where they are just pinned, so that the next view starts with its first line.
 */
function settleOuterScroll(tabs: Element) {
  const header = pinnedAround(tabs)
  const page = header && scrollerAround(header)
  if (!header || !page) return
  const pinnedAt = Number.parseFloat(getComputedStyle(header).top) || 0
  header.style.position = 'static'
  const place = header.getBoundingClientRect().top - page.getBoundingClientRect().top + page.scrollTop
  header.style.position = ''
  if (page.scrollTop > place - pinnedAt) page.scrollTo({ top: place - pinnedAt, behavior: 'instant' })
}

export function SectionTabs({ items, index, onChanged, ...rest }: TabsProps) {
  const row = useRevealedTab(index)
  const stroke = useInkStroke(index, items.length)
  const open = (place: number) => {
    if (place === index) return
    if (row.current) settleOuterScroll(row.current)
    onChanged?.(place)
  }
  return (
    <TabList {...rest} ref={row} class={styles.scroller}>
      <div class={styles.row}>
        {items.map((item, place) => (
          <Tab key={item.label} item={item} place={place} index={index} class={styles.tab} onTap={() => open(place)}>
            <span class={styles.label} data-label={item.label}>
              {item.label}
            </span>
            {item.trailing && <span class={styles.trailing}>{item.trailing}</span>}
          </Tab>
        ))}
        <svg ref={stroke} class={styles.stroke} viewBox="0 0 18 5" width="18" height="5" aria-hidden="true">
          <path d="M0 0Q9 4.5 18 0Q9 10 0 0Z" />
        </svg>
      </div>
    </TabList>
  )
}
