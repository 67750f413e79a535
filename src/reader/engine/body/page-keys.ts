import type { RefObject } from 'preact'
import { useLayoutEffect } from 'preact/hooks'
import type { TextDirection } from '../../look/text-style'

const steps: Readonly<Record<string, 1 | -1>> = { PageDown: 1, PageUp: -1, ArrowDown: 1, ArrowUp: -1, ' ': 1 }

/** Which way a key leads through a book: 1 onwards, -1 back, 0 nowhere. No direction: pages don't lie side by side. */
export function readerKeyStep(event: KeyboardEvent, direction: TextDirection | null): 1 | -1 | 0 {
  const { key, ctrlKey, altKey, metaKey, shiftKey, defaultPrevented } = event
  // A bubble or mark that was opened keeps the focus, and means only keys that press it.
  const isTaken = (event.target as Element).closest(
    key === ' ' ? 'a, button, input, textarea, [popover]' : 'input, textarea, [popover]',
  )
  if (defaultPrevented || isTaken || ctrlKey || altKey || metaKey || (shiftKey && key !== ' ')) return 0
  if (direction && (key === 'ArrowRight' || key === 'ArrowLeft')) {
    return (key === 'ArrowRight') === (direction === 'ltr') ? 1 : -1
  }
  if (shiftKey) return -1
  return steps[key] ?? 0
}

export interface ReaderPageTurns {
  readonly onPreviousPage: () => void
  readonly onNextPage: () => void
}

/**
 * Whether keys are meant for the pages inside an element, with the focus where it is: on them, nowhere in particular, or on
 * what says by `data-page-keys` that it belongs to them, such as a bar whose button was just pressed.
 */
export function areKeysFor(pages: Element, focused: Element): boolean {
  if (pages.closest('[inert]')) return false
  const surroundings = pages.closest('[data-page-keys]') ?? pages
  // A new page begins with the focus on its heading.
  return surroundings.contains(focused) || focused.contains(pages) || focused.matches('h1')
}

/** Lets keys turn the pages inside an element wherever the focus is, unless something lies over them. */
export function useReaderPageKeys(
  pages: RefObject<HTMLElement | null>,
  direction: TextDirection | null,
  { onPreviousPage, onNextPage }: ReaderPageTurns,
) {
  useLayoutEffect(() => {
    if (!direction) return
    const press = (event: KeyboardEvent) => {
      if (!areKeysFor(pages.current!, event.target as Element)) return
      const step = readerKeyStep(event, direction)
      if (step === 0) return
      event.preventDefault()
      if (step > 0) onNextPage()
      else onPreviousPage()
    }
    document.addEventListener('keydown', press)
    return () => document.removeEventListener('keydown', press)
  }, [direction, onPreviousPage, onNextPage])
}
