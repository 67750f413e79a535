import { type Signal, signal } from '@preact/signals'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'

/**
 * What the reader is writing about one thing: it stays on the device until it is sent or emptied, also when its page closes
 * or the app ends. `place` names the thing, such as "comment.paragraph.12.3".
 */
export function typedText(place: string): Signal<string> {
  const storage = find(localStorageService)
  const record: AccountRecord<string> = {
    key: `typed.${place}`,
    fromJson: (json) => (typeof json === 'string' ? json : ''),
  }
  const userId = storage.userId ?? ''
  const text = signal(storage.readRecord(record, userId))
  let kept = text.peek()
  text.subscribe((value) => {
    if (value === kept) return
    kept = value
    storage.writeRecord(record, value || null, userId)
  })
  return text
}
