import { type Signal, signal } from '@preact/signals'
import { find, service } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { accountValue } from './account-value'

/** Several places may show one text, and write into the same. */
const openTexts = service('TypedTexts', () => new Map<string, WeakRef<Signal<string>>>())

/**
 * What the reader is writing about one thing: it stays on the device until it is sent or emptied, also when its page closes
 * or the app ends. `place` names the thing, such as "comment.paragraph.12.3".
 */
export function typedText(place: string): Signal<string> {
  const key = `${find(localStorageService).userId ?? ''}/${place}`
  const open = find(openTexts).get(key)?.deref()
  if (open) return open
  const kept = accountValue<string>(`typed.${place}`)
  const text = signal(kept.read() ?? '')
  let last = text.peek()
  text.subscribe((value) => {
    if (value !== last) kept.write(value || null)
    last = value
  })
  find(openTexts).set(key, new WeakRef(text))
  return text
}

/** The reader turns from one thing to another: what they had begun goes along, unless another text waits there. */
export function takeTextAlong(from: Signal<string>, to: Signal<string>): void {
  if (from === to || to.peek() !== '') return
  to.value = from.peek()
  from.value = ''
}
