import type { TextDirection } from '../../look/text-style'

const steps: Readonly<Record<string, 1 | -1>> = { PageDown: 1, PageUp: -1, ArrowDown: 1, ArrowUp: -1, ' ': 1 }

/** Which way a key leads through a book: 1 onwards, -1 back, 0 nowhere. No direction: pages don't lie side by side. */
export function readerKeyStep(event: KeyboardEvent, direction: TextDirection | null): 1 | -1 | 0 {
  const { key, ctrlKey, altKey, metaKey, shiftKey, defaultPrevented } = event
  const isTaken = (event.target as Element).closest('a, button, input, textarea, [popover]')
  if (defaultPrevented || isTaken || ctrlKey || altKey || metaKey || (shiftKey && key !== ' ')) return 0
  if (direction && (key === 'ArrowRight' || key === 'ArrowLeft')) {
    return (key === 'ArrowRight') === (direction === 'ltr') ? 1 : -1
  }
  if (shiftKey) return -1
  return steps[key] ?? 0
}
