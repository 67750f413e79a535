import type { ReaderLinkPayload } from '../../../api/reader/chapter/paragraph-format'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { openReaderExternalUrl } from '../blocks/external-url'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import type { ReaderTextSlice } from '../values/text-page'
import { isOnRange, lineBoxes } from './line-boxes'
import type { ReaderNote } from './open-note'
import type { ReaderPageActions } from './page-actions'
import { type ReaderShownText, readerShownTextAround } from './shown-text'
import { type ReaderSliceMark, readerRelatedParagraph } from './slice-marks'
import { type TappableKinds, tappedMark } from './tapped-mark'

interface Surroundings extends ReaderPageActions {
  readonly chapterId: string
  readonly layoutSpec: ReaderTextLayoutSpec
}

interface Page extends Surroundings {
  readonly showNote: (note: ReaderNote, anchor: DOMRect) => void
}

/** Call marks are small: a touch just beside one is meant for it. */
const markerReach = 8

/** What a touch on a page's text asks for; none for a touch that is not meant for its words. */
export function tapAnswer({ target, clientX, clientY }: MouseEvent, page: Page): (() => void) | null {
  const element = target as Element
  const text = readerShownTextAround(element)
  if (!text) return null
  const marksWithin = (reach: number) => marksAtPoint(text, clientX, clientY, reach)
  const mark = text.markOf(element) ?? tappedMark(marksWithin(0), tappableKinds(text.slice, page))
  if (mark) return () => answer(mark, text, page)
  // A badge or a bubble reaches a little over the words beside it.
  if (element.closest('button')) return null
  const near = marksWithin(markerReach).find(({ kind }) => kind === 'footnote')
  return near ? () => answer(near, text, page) : relatedOf(text.slice, page)
}

export const tappableKinds = (slice: ReaderTextSlice, page: Surroundings): TappableKinds => ({
  highlights: page.onHighlightTap !== undefined,
  explains: page.onExplainMark !== undefined,
  mentions: page.layoutSpec.annotationOptions.mentionDisplay === 'bubble',
  links: linkOf(slice, page) !== null,
})

function answer(mark: ReaderSliceMark, text: ReaderShownText, page: Page) {
  const rect = markRect(text, mark)
  switch (mark.kind) {
    case 'highlight':
      return page.onHighlightTap?.(mark.mark, rect)
    case 'explain':
      return page.onExplainMark?.(mark.mark)
    case 'link':
      return linkOf(text.slice, page)?.()
    case 'meaning':
      return VarnelToast.show(mark.value)
    default:
      return page.showNote(mark, rect)
  }
}

/** Where the linked words of a paragraph lead. */
function linkOf(slice: ReaderTextSlice, page: Surroundings): (() => void) | null {
  const { format, paragraphIndex } = slice
  const { onSourceLink, chapterId } = page
  const link = format?.link
  if (!link) return relatedOf(slice, page)
  if (format.blockKind === 'external_media_ref' && link.url) return () => void openReaderExternalUrl(link.url)
  return onSourceLink ? () => onSourceLink(link, chapterId, paragraphIndex) : null
}

const noLink: ReaderLinkPayload = {
  label: '',
  url: null,
  targetChapterId: null,
  targetChapterNo: null,
  targetParagraphIndex: null,
  sourceStartOffset: null,
  sourceEndOffset: null,
  targetSourceOffset: null,
}

/** A citation leads, as a whole, to the paragraph that it names as its source. */
function relatedOf({ format, paragraphIndex, start }: ReaderTextSlice, { onSourceLink, chapterId }: Surroundings) {
  const related = readerRelatedParagraph(format)
  if (related === null || !onSourceLink) return null
  const link = { ...noLink, targetChapterId: chapterId, targetParagraphIndex: related, sourceStartOffset: start }
  return () => onSourceLink(link, chapterId, paragraphIndex)
}

/** The marks under a point of the window, or at most so many pixels beside it. */
export const marksAtPoint = ({ text, marks }: ReaderShownText, clientX: number, clientY: number, reach = 0) =>
  marks.filter((mark) => isOnRange(text, mark, clientX, clientY, { across: reach }))

/** The window's rectangle around all that a mark covers. */
export function markRect({ text }: ReaderShownText, { start, end }: ReaderSliceMark): DOMRect {
  const { left, top } = text.element.getBoundingClientRect()
  const boxes = lineBoxes(text, start, end)
  const [x, y] = [Math.min(...boxes.map((box) => box.left)), Math.min(...boxes.map((box) => box.top))]
  const [right, bottom] = [Math.max(...boxes.map((box) => box.right)), Math.max(...boxes.map((box) => box.bottom))]
  return new DOMRect(left + x, top + y, right - x, bottom - y)
}
