import { nextFrame } from '../../../platform/spare-frames'

/** A layout that is done piece by piece. One that is given up has to be closed. */
export interface ReaderIncrementalLayout {
  readonly isComplete: boolean
  /** Goes on for about so many milliseconds. */
  stepFor(milliseconds: number): void
  close(): void
}

/** What a frame can spare beside drawing, in milliseconds. */
const frameShare = 8

/**
 * Lays out the rest of a chapter, or what is enough of it, while the page stays alive to the reader's fingers. Returns
 * whether it came so far. When the signal says stop, the paginator is closed. `rest` ends when there is time for this.
 */
export async function paginateInFrames(
  paginator: ReaderIncrementalLayout,
  signal?: AbortSignal,
  rest?: () => Promise<void>,
  isEnough = () => false,
): Promise<boolean> {
  while (!paginator.isComplete && !isEnough()) {
    await rest?.()
    await nextFrame()
    if (signal?.aborted) {
      paginator.close()
      return false
    }
    paginator.stepFor(frameShare)
  }
  return !signal?.aborted
}
