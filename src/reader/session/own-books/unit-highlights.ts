import type { ReaderHighlight } from '../../../api/reader/highlight'
import {
  placeReaderHighlight,
  readerHighlightPrefix,
  readerHighlightSegments,
  readerHighlightSuffix,
} from '../../../common/marks/place-highlight'
import { sha256Hex } from '../../../core/digest'
import type { ReaderSelectionSpan } from '../../engine/selection/text-selection'
import type { ReaderPageAnchor } from '../../engine/values/page-anchor'
import { alignUtf16Offset } from '../reader-place'
import type {
  PersonalProtocolParagraph,
  PersonalUiParagraphSlice,
  PersonalUnitParagraphMap,
} from './personal-unit-paragraph-map'
import { trimShown } from './protocol-text'

/** Words of a paragraph as it is shown. */
export interface ShownRange {
  readonly paragraphIndex: number
  readonly start: number
  readonly end: number
}

/** Words to be marked, as the server stores them. */
export type PersonalHighlightDraft = Pick<
  ReaderHighlight,
  'paragraphIndex' | 'selectionStartOffset' | 'selectionEndOffset' | 'selectedText' | 'textPrefix' | 'textSuffix'
> & { readonly paragraphContentHash: string }

/** Where the words of a highlight are shown now; null when they are gone. */
export function placeHighlight(map: PersonalUnitParagraphMap, highlight: ReaderHighlight): ShownRange | null {
  if (highlight.anchorStatus === 'orphaned') return null
  const { paragraphIndex, paragraphContentHash: hash } = highlight
  const own = map.protocolParagraphs[paragraphIndex]
  const there = own && placeOnProtocol(map, highlight, own)
  if (there || !hash) return there ?? null
  // Paragraphs may have come or gone before it, or the server counted them in another way when it was made.
  for (const paragraph of map.protocolParagraphs) {
    if (paragraph === own || paragraph.contentHash !== hash) continue
    const place = placeOnProtocol(map, highlight, paragraph)
    if (place) return place
  }
  for (const slice of map.uiSlices) {
    const place = slice.paragraph.illustration ? null : placeOnShown(slice, highlight, hash)
    if (place) return place
  }
  return null
}

/** Where to go for a highlight: the start of the unit when its words are gone. */
export function resolveHighlightAnchor(map: PersonalUnitParagraphMap, highlight: ReaderHighlight): ReaderPageAnchor {
  const { paragraphIndex = 0, start = 0 } = placeHighlight(map, highlight) ?? {}
  return { paragraphIndex, charStart: start }
}

/** One for each shown paragraph of a selection that has words. */
export const highlightDraftsOf = (
  map: PersonalUnitParagraphMap,
  spans: readonly ReaderSelectionSpan[],
): readonly PersonalHighlightDraft[] =>
  readerHighlightSegments(map.uiParagraphs, spans).flatMap((segment) => {
    const slice = map.textSliceAt(segment.paragraphIndex)
    if (!slice) return []
    const { protocol, protocolOffset } = slice
    const [start, end] = [protocolOffset + segment.start, protocolOffset + segment.end]
    return {
      paragraphIndex: protocol.index,
      paragraphContentHash: protocol.contentHash,
      selectionStartOffset: start,
      selectionEndOffset: end,
      selectedText: segment.text,
      textPrefix: readerHighlightPrefix(protocol.text, start),
      textSuffix: readerHighlightSuffix(protocol.text, end),
    }
  })

/** Of words that a picture divides, the first part is drawn. */
function placeOnProtocol(
  map: PersonalUnitParagraphMap,
  highlight: ReaderHighlight,
  paragraph: PersonalProtocolParagraph,
): ShownRange | null {
  if (paragraph.isIllustration) return null
  const { index: paragraphIndex, text: body, contentHash } = paragraph
  const placed = placeReaderHighlight(highlight, { paragraphId: '', paragraphIndex, body, contentHash })
  if (placed.status === 'orphaned') return null
  for (const { paragraph, protocolOffset, protocolEnd } of map.textSlicesOf(paragraphIndex)) {
    const start = Math.max(placed.start, protocolOffset) - protocolOffset
    const end = Math.min(placed.end, protocolEnd) - protocolOffset
    if (start < end) return { paragraphIndex: paragraph.paragraphIndex, start, end }
  }
  return null
}

/** Highlights may know their paragraph by what was shown of it, with or without the blanks at its ends. */
function placeOnShown(slice: PersonalUiParagraphSlice, highlight: ReaderHighlight, hash: string): ShownRange | null {
  const { paragraph, contentHash, text: body } = slice
  const { paragraphIndex } = paragraph
  const trimmed = trimShown(body)
  const isTrimmed = contentHash !== hash && trimmed.text !== body && sha256Hex(trimmed.text) === hash
  if (contentHash !== hash && !isTrimmed && paragraphIndex !== highlight.paragraphIndex) return null
  if (isTrimmed) {
    const placed = placeReaderHighlight(highlight, { ...paragraph, body: trimmed.text, contentHash: hash })
    const [start, end] = [placed.start, placed.end].map((offset) => alignUtf16Offset(body, trimmed.before + offset))
    if (placed.status !== 'orphaned' && start! < end!) return { paragraphIndex, start: start!, end: end! }
  }
  const { status, start, end } = placeReaderHighlight(highlight, { ...paragraph, contentHash })
  return status === 'orphaned' ? null : { paragraphIndex, start, end }
}
