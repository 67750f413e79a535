import type { ReaderBookmarkPosition } from '../../api/reader/bookmark'
import type { ReaderChapterParagraph } from '../../api/reader/chapter/chapter-paragraph'
import { isMarkFor } from '../../common/marks/is-mark-for'
import type { ReaderPageAnchor } from '../engine/values/page-anchor'
import type { ReaderText } from '../engine/values/reader-text'
import { type ReaderSpot, readerParagraphAt } from './reader-place'

type Chapter = ReaderText

/** Where a bookmark is in the present text; null when its paragraph is gone. */
export function resolveReaderBookmark(chapter: Chapter, position: ReaderBookmarkPosition): ReaderPageAnchor | null {
  const own = chapter.paragraphs.find(({ paragraphId }) => paragraphId === position.paragraphId)
  const paragraph = own ?? readerParagraphAt(chapter, position.paragraphIndex)
  if (!paragraph) return null
  const isSameText = own && chapter.locale && isMarkFor(position.sourceLocale, chapter.locale)
  const charStart = isSameText ? offsetIn(own, chapter, position) : 0
  return { paragraphIndex: paragraph.paragraphIndex, charStart }
}

/** The same words, found again by what stands around them; words that are there twice could be either. */
function offsetIn({ body, contentHash }: ReaderChapterParagraph, chapter: Chapter, position: ReaderBookmarkPosition) {
  const { offset, textPrefix, textSuffix, paragraphContentHash } = position
  const isUnchanged = paragraphContentHash
    ? paragraphContentHash === contentHash
    : position.sourceVersion !== null &&
      position.sourceVersion === chapter.sourceVersion &&
      position.projectionId === chapter.projectionId
  const words = textPrefix + textSuffix
  const isThere = words !== '' && offset >= textPrefix.length && body.startsWith(words, offset - textPrefix.length)
  if (offset <= body.length && (isUnchanged || isThere)) return offset
  const found = words === '' ? -1 : body.indexOf(words)
  return found < 0 || body.indexOf(words, found + 1) >= 0 ? 0 : found + textPrefix.length
}

export const readerSpotOfBookmark =
  (position: ReaderBookmarkPosition): ReaderSpot =>
  (chapter) =>
    resolveReaderBookmark(chapter, position) ?? 'start'
