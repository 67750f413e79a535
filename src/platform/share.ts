import { copyText } from './clipboard'
import { Failure } from './failure'

export class ShareFailure extends Failure {}

interface Shared {
  readonly title?: string
  readonly text: string
  readonly files?: File[]
}

/** Not every device hands on files. */
export const canShare = (shared: Shared): boolean => navigator.canShare?.(shared) ?? false

export type ShareResult = 'shared' | 'dismissed' | 'copied'

/**
 * Hands a text to another app of the reader's choice; whoever closes the choice has shared nothing, which is no failure.
 * Where the device offers none, the text goes to the clipboard. Returns which of them it was.
 */
export async function share(shared: Shared): Promise<ShareResult> {
  if (!canShare(shared)) {
    await copyText(shared.text)
    return 'copied'
  }
  try {
    await navigator.share(shared)
    return 'shared'
  } catch (cause) {
    const isDismissed = cause instanceof DOMException && cause.name === 'AbortError'
    if (!isDismissed) throw new ShareFailure('The text could not be shared', { cause })
    return 'dismissed'
  }
}
