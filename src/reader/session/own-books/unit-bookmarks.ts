/*
 * Turns a place on a shown page into a position in the server's paragraphs, and back again after
 * the text may have changed. The stored position carries an offset, the words on both sides and a
 * hash of the paragraph. Going back, three searches run from the strictest to the loosest:
 * paragraphs as the server counts them, paragraphs as they are shown, then the words alone. The
 * first that finds a place wins, and the start of the unit is the last resort.
 */
import type { ReaderPersonalBookmarkPosition } from '../../../api/reader/bookmark'
import { readerHighlightPrefix, readerHighlightSuffix } from '../../../common/marks/place-highlight'
import { sha256Hex } from '../../../core/digest'
import type { ReaderPageAnchor } from '../../engine/values/page-anchor'
import { alignUtf16Offset } from '../reader-place'
import type { PersonalUnitParagraphMap } from './personal-unit-paragraph-map'
import { trimShown } from './protocol-text'

type Position = ReaderPersonalBookmarkPosition

/** A place as the server stores it; null where no words are shown. */
export function bookmarkPositionOf(
  map: PersonalUnitParagraphMap,
  { paragraphIndex, charStart }: ReaderPageAnchor,
): Position | null {
  const slice = map.textSliceAt(paragraphIndex)
  if (!slice) return null
  const { protocol, protocolOffset, text } = slice
  // Aligned within the shown text first, then moved to the server's paragraph: character 7 of a
  // part that begins at 100 becomes 107.
  const offset = protocolOffset + alignUtf16Offset(text, charStart)
  return {
    paragraphIndex: protocol.index,
    offset,
    textPrefix: readerHighlightPrefix(protocol.text, offset),
    textSuffix: readerHighlightSuffix(protocol.text, offset),
    paragraphContentHash: protocol.contentHash,
  }
}

/** Where a bookmark is shown now; the start of the unit when nobody can say. */
export const resolveBookmarkPosition = (map: PersonalUnitParagraphMap, position: Position): ReaderPageAnchor =>
  inStoredParagraphs(map, position) ??
  inShownParagraphs(map, position) ??
  aroundItsWords(map, position) ?? { paragraphIndex: 0, charStart: 0 }

function inStoredParagraphs(map: PersonalUnitParagraphMap, position: Position): ReaderPageAnchor | null {
  const { paragraphContentHash: hash } = position
  const own = map.protocolParagraphs[position.paragraphIndex]
  const isSame = ({ contentHash }: { readonly contentHash: string }) => contentHash === hash
  // Without a hash no other paragraph can be recognised, so only the one at the stored index is
  // tried.
  const others = hash ? map.protocolParagraphs.filter((paragraph) => paragraph !== own && isSame(paragraph)) : []
  for (const paragraph of own ? [own, ...others] : others) {
    if (paragraph.isIllustration) continue
    const offset = offsetIn(paragraph.text, () => paragraph.contentHash, position)
    if (offset !== null) return map.shownPlaceOf({ protocolIndex: paragraph.index, offset })
  }
  return null
}

function inShownParagraphs(map: PersonalUnitParagraphMap, position: Position): ReaderPageAnchor | null {
  const { paragraphContentHash: hash } = position
  if (!hash) return null
  for (const slice of map.uiSlices) {
    const { paragraph, text } = slice
    if (paragraph.illustration) continue
    // `before` counts the blanks cut from the front, and is added again below: offset 4 in "Word"
    // is 5 when one blank precedes it.
    const trimmed = slice.contentHash === hash ? { text, before: 0 } : trimShown(text)
    if (slice.contentHash !== hash && sha256Hex(trimmed.text) !== hash) continue
    const offset = offsetIn(trimmed.text, () => hash, position)
    if (offset === null) continue
    return { paragraphIndex: paragraph.paragraphIndex, charStart: alignUtf16Offset(text, trimmed.before + offset) }
  }
  return null
}

/** The words around the place, if they stand in the whole text only once. */
function aroundItsWords(map: PersonalUnitParagraphMap, { textPrefix, textSuffix }: Position): ReaderPageAnchor | null {
  const words = textPrefix + textSuffix
  if (words === '') return null
  const found = map.uiSlices.filter(({ paragraph, text }) => !paragraph.illustration && text.includes(words))
  const [slice] = found
  const at = slice ? onlyPlaceOf(words, slice.text) : null
  // Words found in two paragraphs, or twice in one, could mean either place, so neither is taken.
  if (!slice || found.length > 1 || at === null) return null
  const { paragraphIndex } = slice.paragraph
  return { paragraphIndex, charStart: alignUtf16Offset(slice.text, at + textPrefix.length) }
}

/** Where the place is in a text that may be its own, or a changed version of that. */
function offsetIn(
  text: string,
  contentHash: () => string,
  { offset, textPrefix, textSuffix, paragraphContentHash: hash }: Position,
): number | null {
  if (hash && hash !== contentHash()) return null
  const words = textPrefix + textSuffix
  const from = offset - textPrefix.length
  // An equal hash means an unchanged text, where the offset needs no further proof. Without a hash
  // the words must stand around it: offset 107 with a prefix of 7 characters is checked from 100.
  const isThere = hash || words === '' || (from >= 0 && text.startsWith(words, from))
  if (offset >= 0 && offset <= text.length && isThere) return alignUtf16Offset(text, offset)
  const at = words === '' ? null : onlyPlaceOf(words, text)
  return at === null ? null : alignUtf16Offset(text, at + textPrefix.length)
}

function onlyPlaceOf(words: string, text: string): number | null {
  const at = text.indexOf(words)
  // Searching on from `at + 1` also finds overlapping repeats: "aa" stands twice in "aaa".
  return at >= 0 && text.indexOf(words, at + 1) < 0 ? at : null
}
