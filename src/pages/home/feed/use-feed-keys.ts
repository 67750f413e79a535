import type { RefObject } from 'preact'
import { useLayoutEffect } from 'preact/hooks'
import { areKeysFor } from '../../../reader/engine/body/page-keys'
import type { HomeController } from '../home-controller'
import { turnByWheel } from './turn-by-wheel'

const steps: Readonly<Record<string, 1 | -1>> = { ArrowDown: 1, PageDown: 1, ArrowUp: -1, PageUp: -1 }

/** Lets a wheel and the keys up and down bring the next card. */
export function useFeedKeys(root: RefObject<HTMLElement | null>, { feed, trials }: HomeController) {
  useLayoutEffect(() => {
    const go = (step: 1 | -1) => {
      if (trials.mayGoAhead.peek()) return turn(step)
      trials.goAhead()
      // There is a next card only once the feed is drawn with it.
      requestAnimationFrame(() => turn(step))
    }
    const turn = (step: 1 | -1) => {
      const index = feed.pager.index.peek() + step
      if (index >= feed.list.items.peek().length) feed.askForMore()
      else if (index >= 0) void feed.pager.turnTo(index)
    }
    const letGo = turnByWheel(root.current!, { isVertical: true, onTurn: go })

    // Before the text hears of them, for which they would be its next page.
    const press = (event: KeyboardEvent) => {
      const step = steps[event.key]
      const target = event.target as Element
      const isTaken = target.closest('input, textarea, [popover]') || !areKeysFor(root.current!, target)
      if (!step || isTaken || event.ctrlKey || event.altKey || event.metaKey) return
      event.preventDefault()
      event.stopPropagation()
      go(step)
    }
    document.addEventListener('keydown', press, true)
    return () => {
      letGo()
      document.removeEventListener('keydown', press, true)
    }
  }, [feed, trials])
}
