import { useMemo } from 'preact/hooks'
import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import type { ReaderLinkPayload } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { ReaderExplainMark } from '../../engine/values/explain-mark'
import type { ReaderHighlightMark } from '../../engine/values/highlight-mark'
import type { ReaderTextPage } from '../../engine/values/text-page'
import type { ReaderController } from '../../session/reader-controller'
import { isTrialChapter } from '../../session/reader-directory'
import { ReaderChapterEnd } from '../chapter-end/chapter-end'
import { showReaderEndnotes } from '../endnotes'
import { openExplainMark } from '../marks/explain-actions'
import { openHighlight } from '../marks/highlight-actions'
import { readerSelectionActions } from '../marks/selection-actions'
import { readerTermActions } from '../terms/term-actions'
import { BookText } from './book-text'

interface ReaderTextStageProps {
  readonly controller: ReaderController
}

/** What the body is given once and for all: it draws again only what reads a signal that changed. */
function lookupsOf(controller: ReaderController) {
  const of = controller.core.pages.textShown
  return {
    annotationsFor: (chapterId: string) => of(chapterId)?.inlineAnnotations ?? [],
    footnotesFor: (chapterId: string) => of(chapterId)?.footnotes ?? [],
    termMarksFor: (chapterId: string) => of(chapterId)?.termMarks ?? [],
    onSourceLink: (link: ReaderLinkPayload, chapterId: string, paragraphIndex: number) =>
      void controller.links.follow(link, chapterId, paragraphIndex),
    onEndnote: (chapterId: string, note: ReaderFootnote) => void showReaderEndnotes(controller, chapterId, note),
    highlightMarksFor: controller.search.marksFor,
    explainMarksFor: controller.explain.marksFor,
    retranslatedParagraphsOf: controller.retranslation.paragraphsOf,
    onExplainMark: (mark: ReaderExplainMark) => openExplainMark(controller.explain, mark),
    ...readerTermActions(controller.explain),
    onParagraphComments: controller.comments.openParagraph,
    chapterEndFooter: (page: ReaderTextPage) => {
      const chapter = of(page.chapterId)
      return chapter && !isTrialChapter(chapter) ? (
        <ChapterEnd controller={controller} chapter={chapter} room={page.remainingHeight} />
      ) : null
    },
    onHighlightTap: (mark: ReaderHighlightMark) => void openHighlight(controller, mark),
    selectionActions: (selection: ReaderTextSelection) => readerSelectionActions(controller, selection),
  }
}

interface ChapterEndProps extends ReaderTextStageProps {
  readonly chapter: ReaderChapterResponse
  readonly room: number
}

function ChapterEnd({ controller, chapter, room }: ChapterEndProps) {
  const { comments, core, tips } = controller
  const { chapterId, title, authorNote, footnotes } = chapter
  return (
    <ReaderChapterEnd
      title={title}
      session={comments.ofChapter(chapter)}
      onComments={(options) => comments.openChapter(chapter, options)}
      hasNext={core.directory.next(chapterId) !== null}
      room={room}
      authorNote={authorNote}
      onEndnotes={
        footnotes.some(({ isEndnote }) => isEndnote) ? () => void showReaderEndnotes(controller, chapterId) : undefined
      }
      tips={tips}
    />
  )
}

/** The text of a work. */
export function ReaderTextStage({ controller }: ReaderTextStageProps) {
  const lookups = useMemo(() => lookupsOf(controller), [controller])
  const { chapter, pages, title } = controller.core
  const reservesChapterEndBar = !isTrialChapter(chapter.value)
  const hasPages = pages.chapters.value.some((slice) => slice.pages.length > 0)
  const comingTitle = hasPages ? null : title.value
  return <BookText reader={controller} lookups={{ ...lookups, reservesChapterEndBar, comingTitle }} />
}
