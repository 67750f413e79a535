import { Failure } from './failure'

/** The device refused: the page is in the background, or the reader said no. */
export class ClipboardFailure extends Failure {}

const refused = (cause: unknown) => {
  throw new ClipboardFailure('The clipboard is out of reach', { cause })
}

/** Called from a tap or a key, as browsers demand. */
export const copyText = async (text: string): Promise<void> => navigator.clipboard.writeText(text).catch(refused)

/**
 * For a text that has still to be fetched, since the browser takes it only while it remembers the tap. True once it is there;
 * false when there is nothing to copy after all.
 */
export async function copyTextLater(text: Promise<string | null>): Promise<boolean> {
  const nothing = new Error('nothing to copy')
  const blob = text.then((found) => {
    if (found === null) throw nothing
    return new Blob([found], { type: 'text/plain' })
  })
  // A browser that refuses at once never looks at it.
  blob.catch(() => {})
  try {
    await navigator.clipboard.write([new ClipboardItem({ 'text/plain': blob })])
    return true
  } catch (cause) {
    if ((await text) === null) return false
    return refused(cause)
  }
}

export const pasteText = async (): Promise<string> => navigator.clipboard.readText().catch(refused)
