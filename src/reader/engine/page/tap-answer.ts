import type { ReaderLinkPayload } from '../../../api/reader/chapter/link-payload'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { openReaderExternalUrl } from '../blocks/external-url'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import type { ReaderTextSlice } from '../values/text-page'
import { markRect, marksAtPoint } from './marks-at-point'
import type { ReaderNote } from './open-note'
import type { ReaderPageActions } from './page-actions'
import type { ReaderShownText } from './shown-text'
import type { ReaderSliceMark } from './slice-marks'
import { tappedMark } from './tapped-mark'

interface Page extends ReaderPageActions {
  readonly chapterId: string
  readonly layoutSpec: ReaderTextLayoutSpec
  readonly showNote: (note: ReaderNote, anchor: DOMRect) => void
}

/** Call marks are small: a touch just beside one is meant for it. */
const markerReach = 8

/** What a touch on a text asks for; none for a touch that is not meant for its words. */
export function tapAnswer(text: ReaderShownText, { clientX, clientY }: MouseEvent, page: Page): (() => void) | null {
  const followLink = linkOf(text.slice, page)
  const kinds = {
    highlights: page.onHighlightTap !== undefined,
    explains: page.onExplainMark !== undefined,
    mentions: page.layoutSpec.annotationOptions.mentionDisplay === 'bubble',
    links: followLink !== null,
  }
  const near = () => marksAtPoint(text, clientX, clientY, markerReach).find(({ kind }) => kind === 'footnote')
  const mark = tappedMark(marksAtPoint(text, clientX, clientY), kinds) ?? near()
  if (!mark) return relatedOf(text.slice, page)
  return () => answer(mark, markRect(text, mark), page, followLink)
}

function answer(mark: ReaderSliceMark, rect: DOMRect, page: Page, followLink: (() => void) | null) {
  switch (mark.kind) {
    case 'highlight':
      return page.onHighlightTap?.(mark.mark, rect)
    case 'explain':
      return page.onExplainMark?.(mark.mark)
    case 'link':
      return followLink?.()
    case 'meaning':
      return VarnelToast.show(mark.value)
    default:
      return page.showNote(mark, rect)
  }
}

/** Where the linked words of a paragraph lead. */
function linkOf({ format, paragraphIndex }: ReaderTextSlice, { onSourceLink, chapterId }: Page): (() => void) | null {
  const link = format?.link
  if (!link) return null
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
function relatedOf({ format, paragraphIndex, start }: ReaderTextSlice, { onSourceLink, chapterId }: Page) {
  const related = format?.blockKind === 'citation' ? (format.sourceLayout?.relatedParagraph ?? null) : null
  if (related === null || !onSourceLink) return null
  const link = { ...noLink, targetChapterId: chapterId, targetParagraphIndex: related, sourceStartOffset: start }
  return () => onSourceLink(link, chapterId, paragraphIndex)
}
