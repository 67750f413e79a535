import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'

const none: readonly ReaderInlineStyleSpan[] = []

/** The spans inside [start, end), cut to it and counted from `shift` on. */
export function sliceReaderInlineStyles(
  spans: readonly ReaderInlineStyleSpan[],
  { start, end, shift }: { readonly start: number; readonly end: number; readonly shift: number },
): readonly ReaderInlineStyleSpan[] {
  const inside = spans.filter((span) => span.startOffset < end && span.endOffset > start)
  if (start >= end || inside.length === 0) return none
  return inside.map((span) => ({
    ...span,
    startOffset: Math.max(span.startOffset, start) + shift - start,
    endOffset: Math.min(span.endOffset, end) + shift - start,
  }))
}

/** Takes out the offsets that would cut through a two-line note, which is drawn as one box. */
export function keepReaderWarichuTogether(cuts: Set<number>, spans: readonly ReaderInlineStyleSpan[]): void {
  for (const { kind, value, startOffset, endOffset } of spans) {
    if (kind !== 'warichu' || value === null) continue
    for (const cut of cuts) if (cut > startOffset && cut < endOffset) cuts.delete(cut)
  }
}

/** The spans that cover a run from end to end. */
export const readerSpansCovering = (
  spans: readonly ReaderInlineStyleSpan[],
  start: number,
  end: number,
): readonly ReaderInlineStyleSpan[] => spans.filter((span) => span.startOffset <= start && span.endOffset >= end)
