import { type Signal, signal } from '@preact/signals'
import { accountValue } from './account-value'

/**
 * What the reader is writing about one thing: it stays on the device until it is sent or emptied, also when its page closes
 * or the app ends. `place` names the thing, such as "comment.paragraph.12.3".
 */
export function typedText(place: string): Signal<string> {
  const kept = accountValue<string>(`typed.${place}`)
  const text = signal(kept.read() ?? '')
  let last = text.peek()
  text.subscribe((value) => {
    if (value !== last) kept.write(value || null)
    last = value
  })
  return text
}
