import type { ReaderChapterParagraph } from '../../api/reader/chapter/chapter-paragraph'
import { type ReaderChapterResponse, readerRetranslationAt } from '../../api/reader/chapter/chapter-response'
import type { ReaderHighlight, ReaderHighlightUpdateRequest } from '../../api/reader/highlight'
import {
  placePendingReaderHighlight,
  placeReaderHighlight,
  type ReaderHighlightPlacement,
} from '../../common/marks/place-highlight'
import type { ReaderHighlightMark } from '../engine/values/highlight-mark'

type Chapter = ReaderChapterResponse

export interface PlacedHighlights {
  readonly marks: readonly ReaderHighlightMark[]
  /** Whose place in this text the server doesn't know yet. */
  readonly moved: readonly MovedHighlight[]
  /** Some were made in a newer text than the one that is shown. */
  readonly isOutdated: boolean
  /** Some were made in an older text: the server has moved them along, but that hasn't been fetched. */
  readonly lacksNews: boolean
}

export interface MovedHighlight {
  readonly highlight: ReaderHighlight
  readonly place: ReaderHighlightUpdateRequest
}

/** Finds the words of a chapter's highlights in its present text. */
export function placeHighlights(chapter: Chapter, highlights: readonly ReaderHighlight[]): PlacedHighlights {
  const marks: ReaderHighlightMark[] = []
  const moved: MovedHighlight[] = []
  let [isOutdated, lacksNews] = [false, false]
  const byId = new Map(chapter.paragraphs.map((paragraph) => [paragraph.paragraphId, paragraph]))
  const byIndex = new Map(chapter.paragraphs.map((paragraph) => [paragraph.paragraphIndex, paragraph]))

  for (const highlight of highlights) {
    const isOrphaned = highlight.anchorStatus === 'orphaned'
    const age = ageOf(highlight, chapter)
    if (age === 'newer') isOutdated = true
    if (age === 'older' && !isOrphaned) lacksNews = true
    if (age === 'newer' || age === 'older' || (age === 'same' && isOrphaned)) continue
    const { paragraphId } = highlight
    const paragraph = (paragraphId === '' ? byIndex.get(highlight.paragraphIndex) : byId.get(paragraphId)) ?? null
    // Made on another wording of the paragraph.
    if (variantAt(chapter, paragraph) !== highlight.retranslationVariantId) continue

    if (isInAnotherLanguage(highlight, chapter)) {
      if (paragraph) marks.push(markOf(highlight, paragraph, { start: 0, end: 0 }))
      continue
    }
    const find = highlight.anchorStatus === 'pending' ? placePendingReaderHighlight : placeReaderHighlight
    const placement = find(highlight, paragraph)
    if (isNews(highlight, placement, chapter)) moved.push({ highlight, place: placeOf(placement, paragraph, chapter) })
    if (paragraph && placement.status !== 'orphaned') marks.push(markOf(highlight, paragraph, placement))
  }
  return { marks, moved, isOutdated, lacksNews }
}

/** The highlight's text beside the chapter's; null where one of them has no version. */
function ageOf({ sourceVersion: made }: ReaderHighlight, { sourceVersion: shown }: Chapter) {
  if (made === null || shown === null) return null
  return made > shown ? 'newer' : made < shown ? 'older' : 'same'
}

export const variantAt = (chapter: Chapter, place: { readonly paragraphIndex: number } | null): string | null =>
  (place && readerRetranslationAt(chapter, place.paragraphIndex)?.variantId) ?? null

const plainTag = (tag: string) => tag.toLowerCase().replaceAll('_', '-')

const isInAnotherLanguage = ({ sourceLocale }: ReaderHighlight, { locale }: Chapter) =>
  Boolean(sourceLocale && locale) && plainTag(sourceLocale ?? '') !== plainTag(locale ?? '')

function markOf(
  highlight: ReaderHighlight,
  { paragraphIndex }: ReaderChapterParagraph,
  { start, end }: Pick<ReaderHighlightPlacement, 'start' | 'end'>,
): ReaderHighlightMark {
  const { highlightId: id, colorKey } = highlight
  const hasNote = highlight.hasNote
  return { id, paragraphIndex, start, end, colorKey, hasNote, wholeParagraph: start === end }
}

/** Whether the server should hear of a place. It is sure only of highlights that were made on this very text. */
function isNews(highlight: ReaderHighlight, { status, start, end }: ReaderHighlightPlacement, chapter: Chapter) {
  if (highlight.isLocal) return false
  if (highlight.anchorStatus === 'pending') return true
  if (highlight.projectionId !== chapter.projectionId) return false
  const hasMoved = start !== highlight.selectionStartOffset || end !== highlight.selectionEndOffset
  return status !== highlight.anchorStatus || (status !== 'orphaned' && hasMoved)
}

function placeOf(
  { status, start, end }: ReaderHighlightPlacement,
  paragraph: ReaderChapterParagraph | null,
  { projectionId, sourceVersion }: Chapter,
): ReaderHighlightUpdateRequest {
  const range =
    status === 'orphaned'
      ? {}
      : { selectionStartOffset: start, selectionEndOffset: end, paragraphContentHash: paragraph?.contentHash ?? null }
  return { ...range, projectionId, sourceVersion, anchorStatus: status }
}
