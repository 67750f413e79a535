import type { ComponentChildren } from 'preact'
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import { hasOwnBackSwipe } from '../platform/back-press'
import { listenToBackSwipes } from './back-swipe'
import type { PageTrouble } from './bring-page'
import { DrawGuard } from './draw-guard'
import type { Navigator } from './navigator'
import styles from './navigator-view.module.css'
import { usePageHeading } from './page-heading'
import { PageSlide } from './page-slide'
import type { StackEntry } from './stack-entry'

/** How long a page waits for its own code before it slides in empty. */
const patience = 120

/** What a page shows as long as it cannot be drawn itself. */
export interface StandIns {
  readonly failed: (trouble: PageTrouble) => ComponentChildren
  readonly loading?: ComponentChildren
}

export interface PageLayerProps extends StandIns {
  readonly navigator: Navigator
  readonly entry: StackEntry
}

/** One page of the stack: slides in, follows a back swipe, slides out. */
export function PageLayer({ navigator, entry, failed, loading }: PageLayerProps) {
  const outer = useRef<HTMLDivElement>(null)
  const inner = useRef<HTMLDivElement>(null)
  const slide = useRef<PageSlide | null>(null)

  const startSlide = () => {
    const page = inner.current!
    const leftToRight = getComputedStyle(page).direction !== 'rtl'
    const side = (entry.transition === 'mirrored') === leftToRight ? -1 : 1
    page.dataset.moving = ''
    slide.current ??= new PageSlide(page, pageBelow(outer.current!), side)
    return slide.current
  }

  const rest = () => {
    slide.current?.clear()
    slide.current = null
    if (inner.current) delete inner.current.dataset.moving
  }

  const enter = async () => {
    if (entry.transition === 'none' || (await startSlide().run(1))) {
      rest()
      navigator.settle(entry)
    }
  }

  useLayoutEffect(() => {
    if (entry.phase.peek() !== 'entering') return
    if (entry.transition === 'none' || navigator.mounted.peek()[0] === entry) {
      navigator.settle(entry)
      return
    }
    startSlide().hold(0)
    let waiting = true
    const start = () => {
      if (waiting && entry.isOpen) void enter()
      waiting = false
    }
    const timer = setTimeout(start, patience)
    const unsubscribe = entry.content.subscribe((content) => {
      // The first drawing takes a frame of its own; within the motion it would cost that its first frames.
      if (content) requestAnimationFrame(() => requestAnimationFrame(start))
    })
    return () => {
      waiting = false
      clearTimeout(timer)
      unsubscribe()
    }
  }, [])

  const isLeaving = entry.phase.value === 'leaving'
  useLayoutEffect(() => {
    if (!isLeaving) return
    if (entry.transition === 'none') navigator.unmount(entry)
    else void leave()
  }, [isLeaving])

  const leave = async () => {
    const motion = startSlide()
    if (await motion.run(0)) {
      motion.clear()
      navigator.unmount(entry)
    }
  }

  useEffect(() => {
    // A mirrored page leaves against the finger that pulls it from the edge, and one swipe must not go back twice.
    if (entry.transition === 'mirrored' || hasOwnBackSwipe()) return
    return listenToBackSwipes(inner.current!, {
      mayStart: () =>
        entry.phase.peek() === 'settled' && navigator.isOnTop(entry) && navigator.entries.peek().length > 1,
      // The page may be closed or covered while the finger still holds it.
      move: (distance) => {
        if (!entry.isOpen) return
        entry.phase.value = 'dragged'
        startSlide().hold(1 - distance)
      },
      end: (away) => {
        if (!entry.isOpen) return
        const isLeft = away && navigator.isOnTop(entry) && !entry.handleBack() && navigator.leave(entry)
        if (!isLeft) void enter()
      },
    })
  }, [])

  const isReady = entry.content.value !== null
  useEffect(() => {
    if (isReady) entry.controller?.markShown()
  }, [isReady])

  usePageHeading(inner, navigator, entry)

  const isHidden = navigator.isCovered(entry)
  const trouble = entry.trouble.value
  const onMistake = () => {
    const retry = () => {
      entry.trouble.value = null
    }
    entry.trouble.value = { reason: 'mistake', retry }
  }
  return (
    <div
      ref={outer}
      data-page-layer={entry.name}
      class={isHidden ? `${styles.layer} ${styles.hidden}` : styles.layer}
      inert={!navigator.isOnTop(entry)}
    >
      <div ref={inner} class={styles.page} tabIndex={-1}>
        {trouble ? failed(trouble) : <DrawGuard onFailed={onMistake}>{entry.content.value?.() ?? loading}</DrawGuard>}
      </div>
    </div>
  )
}

function pageBelow(layer: Element): HTMLElement | null {
  let below = layer.previousElementSibling
  while (below && !(below instanceof HTMLElement && below.dataset.pageLayer !== undefined)) {
    below = below.previousElementSibling
  }
  return below as HTMLElement | null
}
