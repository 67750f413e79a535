import { useMemo } from 'preact/hooks'
import type { ReaderLinkPayload } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import { ReaderBody } from '../../engine/body/reader-body'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import { ReaderChapterSequence } from '../../engine/values/chapter-sequence'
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

interface ReaderTextStageProps {
  readonly controller: ReaderController
}

/** What the body is given once and for all: it draws again only what reads a signal that changed. */
function lookupsOf(controller: ReaderController) {
  const { chapters } = controller.core.pages
  const of = (chapterId: string) => chapters.value.find((slice) => slice.chapterId === chapterId)?.item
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
        <ReaderChapterEnd controller={controller} chapter={chapter} room={page.remainingHeight} />
      ) : null
    },
    onHighlightTap: (mark: ReaderHighlightMark) => void openHighlight(controller, mark),
    selectionActions: (selection: ReaderTextSelection) => readerSelectionActions(controller, selection),
  }
}

/** The text, page by page or as a scroll. */
export function ReaderTextStage({ controller }: ReaderTextStageProps) {
  const { core, panels, turns } = controller
  const { pages } = core
  const lookups = useMemo(() => lookupsOf(controller), [controller])
  const chapter = core.chapter.value
  return (
    <ReaderBody
      {...lookups}
      pager={pages.pager}
      selection={pages.selection}
      pageCount={Math.max(1, ReaderChapterSequence.length(pages.chapters.value))}
      pageAt={pages.pageAt}
      readingOptions={panels.readingOptions.value}
      annotationOptions={panels.annotationOptions.value}
      readingDirection={chapter && VarnelTypographyLocale.directionOfTag(chapter.locale)}
      downloadedFamily={pages.layout.downloadedFamily.value}
      reservesChapterEndBar={!isTrialChapter(chapter)}
      scrollJump={pages.scrollJump.value}
      onMetrics={pages.updateMetrics}
      onPageChanged={turns.changePage}
      onPreviousPage={turns.previous}
      onNextPage={turns.next}
      onToggleChrome={panels.toggleChrome}
      onScrollAnchor={pages.scrollTo}
    />
  )
}
