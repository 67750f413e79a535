import type { ComponentChildren, VNode } from 'preact'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import { ReaderChapterEndMark } from '../page/chapter-end-mark'
import { measureReaderChapterEndMarkHeight } from '../page/chapter-heading-height'
import { ReaderPagedText } from '../page/paged-text'
import type { ReaderTextPage } from '../values/text-page'
import { knownScrollParts } from './bring-scroll-parts'
import { ReaderPagePlaceholder } from './page-placeholder'
import { ReaderPagedSlot } from './paged-slot'
import type { ReaderBodyProps } from './reader-body'
import styles from './reader-body.module.css'
import type { ReaderPager } from './reader-pager'

/** Whether a page holds a whole chapter, to be read as a scroll. */
export const isReaderScrollPage = (page: ReaderTextPage | null | undefined): boolean =>
  page?.remainingHeight === Number.POSITIVE_INFINITY

/** What stands in the place of a page: its text, or where chapters are read as scrolls the whole chapter. */
export function drawReaderSlot(page: ReaderTextPage | null, index: number, body: ReaderBodyProps): VNode {
  const { pager, scrollJump, readingOptions } = body
  const turns = {
    onPreviousPage: atRest(pager, body.onPreviousPage),
    onNextPage: atRest(pager, body.onNextPage),
  }
  const scroll = knownScrollParts()
  if (!page) {
    const Placeholder =
      (readingOptions.pageTurn === 'scroll' && scroll?.ReaderScrollPlaceholder) || ReaderPagePlaceholder
    return <Placeholder body={{ ...body, ...turns }} />
  }
  const drawPage = (part: ReaderTextPage) => <PageText page={part} body={body} />
  const end = <ReaderPageEnd page={page} footer={body.chapterEndFooter} />
  if (!scroll || !isReaderScrollPage(page)) {
    return (
      <ReaderPagedSlot page={page} index={index} body={body}>
        {drawPage(page)}
        {end}
      </ReaderPagedSlot>
    )
  }
  return (
    <scroll.ReaderScrollSlot
      key={page.chapterId}
      page={page}
      jump={scrollJump?.chapterId === page.chapterId ? scrollJump : null}
      holdsText={() => body.selection.selected.peek() !== null}
      onAnchor={(anchor) => body.onScrollAnchor?.(index, anchor)}
      onJumpState={(state) => body.onScrollJumpState?.(index, state)}
      {...turns}
      drawPage={drawPage}
    >
      {end}
    </scroll.ReaderScrollSlot>
  )
}

/** The scroll that was left hears keys until the turn has ended: a quick second one would lead past the one that comes. */
const atRest = (pager: ReaderPager, turn: () => void) => () => {
  if (!pager.isMoving.peek()) turn()
}

function PageText({ page, body }: { readonly page: ReaderTextPage; readonly body: ReaderBodyProps }) {
  const { chapterId } = page
  const { showTermMarks, showExplainMarks } = body.readingOptions
  return (
    <ReaderPagedText
      {...body}
      page={page}
      annotations={body.annotationsFor(chapterId)}
      footnotes={body.footnotesFor(chapterId)}
      highlights={body.highlightMarksFor?.(chapterId)}
      termMarks={showTermMarks ? body.termMarksFor?.(chapterId) : undefined}
      explainMarks={showExplainMarks ? body.explainMarksFor?.(chapterId) : undefined}
      retranslatedParagraphs={body.retranslatedParagraphsOf?.(chapterId)}
    />
  )
}

interface ReaderPageEndProps {
  readonly page: ReaderTextPage
  readonly footer?: (page: ReaderTextPage) => ComponentChildren
}

/** What stands below a chapter's last words: something of the owner's, for which room was kept, or a mark where it fits. */
function ReaderPageEnd({ page, footer }: ReaderPageEndProps) {
  if (!page.isChapterEnd) return null
  const own = footer?.(page)
  if (own) {
    return (
      <div class={styles.end} dir={VarnelTypographyState.locale.value.direction}>
        {own}
      </div>
    )
  }
  const { layoutSpec, remainingHeight } = page
  if (remainingHeight < measureReaderChapterEndMarkHeight(layoutSpec.textScale)) return null
  return (
    <div class={styles.end}>
      <ReaderChapterEndMark spec={layoutSpec} />
    </div>
  )
}
