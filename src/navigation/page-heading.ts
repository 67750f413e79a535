import { useComputed } from '@preact/signals'
import type { RefObject } from 'preact'
import { useEffect, useRef } from 'preact/hooks'
import type { Navigator } from './navigator'
import type { StackEntry } from './stack-entry'

/** Calls `take` with the page's heading, as soon as there is one. Returns a function that stops waiting. */
function whenHeaded(page: HTMLElement, take: (heading: HTMLElement) => void): () => void {
  const look = () => {
    const heading = page.querySelector<HTMLElement>('h1:not([inert] *)')
    if (!heading?.textContent?.trim()) return
    observer.disconnect()
    take(heading)
  }
  const observer = new MutationObserver(look)
  observer.observe(page, { childList: true, subtree: true, characterData: true })
  look()
  return () => observer.disconnect()
}

/**
 * Names the document after the page in front and moves the focus to its heading, so that a screen reader says which
 * page has opened. The focus stays where it is when the reader has moved it meanwhile, such as to a field.
 */
export function usePageHeading(page: RefObject<HTMLElement | null>, navigator: Navigator, entry: StackEntry): void {
  const isInFront = useComputed(() => navigator.topPage.value === entry && entry.phase.value === 'settled').value
  const isNew = useRef(true)
  useEffect(() => {
    if (!isInFront) return
    navigator.heading.value = ''
    // The main page is the app itself, and names nothing.
    if (entry.name === '/') return
    return whenHeaded(page.current!, (heading) => {
      navigator.heading.value = heading.textContent!.trim()
      if (isNew.current && !page.current!.contains(document.activeElement) && navigator.isOnTop(entry)) {
        heading.tabIndex = -1
        heading.focus({ preventScroll: true, focusVisible: false })
      }
      isNew.current = false
    })
  }, [isInFront])
}
