import { nextFrame } from '../../../platform/spare-frames'

/** A layout that is done piece by piece. One that is given up has to be closed. */
export interface ReaderIncrementalLayout {
  readonly isComplete: boolean
  /** Goes on for about so many milliseconds. */
  stepFor(milliseconds: number): void
  close(): void
}

export interface ReaderLayoutFrames {
  /** When it says stop, the paginator is closed. */
  readonly signal?: AbortSignal
  /** Ends when there is time for this. */
  readonly rest?: () => Promise<void>
  readonly isEnough?: () => boolean
}

/** How long a frame may be kept, in milliseconds: as much as it can spare beside drawing. */
const share = 8

/**
 * Lays out the rest of a chapter, or what is enough of it, while the page stays alive to the reader's fingers. Returns
 * whether it came so far.
 */
export async function paginateInFrames(
  paginator: ReaderIncrementalLayout,
  { signal, rest, isEnough = () => false }: ReaderLayoutFrames = {},
): Promise<boolean> {
  while (!paginator.isComplete && !isEnough()) {
    await rest?.()
    await nextFrame()
    if (signal?.aborted) {
      paginator.close()
      return false
    }
    paginator.stepFor(share)
  }
  return !signal?.aborted
}
