import { Failure } from './failure'

/** The device refused: the page is in the background, or the reader said no. */
export class ClipboardFailure extends Failure {}

const refused = (cause: unknown) => {
  throw new ClipboardFailure('The clipboard is out of reach', { cause })
}

/** Called from a tap or a key, as browsers demand. */
export const copyText = async (text: string): Promise<void> => navigator.clipboard.writeText(text).catch(refused)

export const pasteText = async (): Promise<string> => navigator.clipboard.readText().catch(refused)
