import { ReaderHighlightMark } from '../values/highlight-mark'
import type { ReaderSliceMark } from './slice-marks'

/** What can be tapped; the rest is only seen. */
export interface TappableKinds {
  readonly highlights: boolean
  readonly explains: boolean
  /** Notes whose card already stands in the text have nothing more to say. */
  readonly mentions: boolean
  readonly links: boolean
}

/** Of the marks under a finger, the one that is meant. */
export function tappedMark(under: readonly ReaderSliceMark[], kinds: TappableKinds): ReaderSliceMark | null {
  const first = (kind: ReaderSliceMark['kind']) => under.find((mark) => mark.kind === kind)
  const explains = kinds.explains ? under.filter((mark) => mark.kind === 'explain') : []
  return (
    (kinds.highlights &&
      under.findLast((mark) => mark.kind === 'highlight' && ReaderHighlightMark.isTappable(mark.mark))) ||
    explains.findLast(({ mark }) => mark.record.mine) ||
    first('footnote') ||
    (kinds.mentions && first('mention')) ||
    first('term') ||
    explains.at(-1) ||
    (kinds.links && first('link')) ||
    first('meaning') ||
    null
  )
}
