import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { knownBlockParts } from '../blocks/bring-blocks'
import { ReaderAnnotationCard } from '../cards/annotation-card'
import { ReaderIllustrationBlock } from '../illustrations/illustration-block'
import { browserTextLayout } from '../layout/browser-text-layout'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import { ReaderChapterHeadingBlock } from './chapter-heading'
import { ReaderFootnoteBadge } from './footnote-badge'
import { measureReaderFootnoteBadges } from './footnote-badge-size'
import type { ReaderNote } from './open-note'
import type { ReaderPageContent } from './page-items'
import type { ReaderPagedTextProps } from './paged-text'
import { type ReaderChapterMarks, readerSliceMarks } from './slice-marks'
import { tappableKinds } from './tap-answer'
import { ReaderTextSliceView } from './text-slice'
import styles from './trailing-boxes.module.css'

interface PageContentProps<Content extends ReaderPageContent = ReaderPageContent> {
  readonly content: Content
  readonly marks: ReaderChapterMarks
  readonly page: ReaderPagedTextProps
  readonly showNote: (note: ReaderNote, anchor: DOMRect) => void
}

export function PageContent(props: PageContentProps) {
  const { content, page, showNote } = props
  const spec = page.page.layoutSpec
  const showFootnote = (footnote: ReaderFootnote, anchor: DOMRect) => showNote({ kind: 'footnote', footnote }, anchor)
  switch (content.kind) {
    case 'heading':
      return <ReaderChapterHeadingBlock heading={content.heading} spec={spec} />
    case 'note':
      return <ReaderAnnotationCard annotation={content.note} scrollable={false} />
    case 'footnotes':
      return <FootnoteRow footnotes={content.footnotes} spec={spec} onTap={showFootnote} />
    case 'paragraph':
      return <Paragraph {...props} content={content} showFootnote={showFootnote} />
  }
}

type ParagraphContent = Extract<ReaderPageContent, { readonly kind: 'paragraph' }>

interface ParagraphProps extends PageContentProps<ParagraphContent> {
  readonly showFootnote: (footnote: ReaderFootnote, anchor: DOMRect) => void
}

function Paragraph({ content, marks, page, showFootnote }: ParagraphProps) {
  const { paragraph, commentBadge, footnotes, isLastPiece } = content
  const { layoutSpec: spec, chapterId } = page.page
  const { paragraphIndex } = paragraph
  const { onSourceLink } = page
  if (paragraph.kind === 'illustration') {
    const { illustration, illustrationHeight } = paragraph
    return <ReaderIllustrationBlock illustration={illustration} height={illustrationHeight} fit="contain" />
  }
  if (paragraph.kind === 'block') {
    const jump =
      onSourceLink && ((link: Parameters<typeof onSourceLink>[0]) => onSourceLink(link, chapterId, paragraphIndex))
    const { ReaderTypographyBlock } = knownBlockParts()!
    return <ReaderTypographyBlock block={paragraph} spec={spec} onInternalJump={jump} />
  }
  return (
    <ReaderTextSliceView
      slice={paragraph}
      spec={spec}
      marks={readerSliceMarks(paragraph, marks, footnotes)}
      tappableKinds={tappableKinds(paragraph, { ...page, chapterId, layoutSpec: spec })}
      tint={marks.highlights.of(paragraphIndex).find(({ wholeParagraph }) => wholeParagraph) ?? null}
      footnotes={footnotes}
      commentBadge={commentBadge}
      commentCount={commentBadge ? (page.commentCounts?.get(commentBadge.paragraphId) ?? commentBadge.commentCount) : 0}
      isLastPiece={isLastPiece}
      onFootnote={showFootnote}
      onParagraphComments={page.onParagraphComments}
    />
  )
}

interface FootnoteRowProps {
  readonly footnotes: readonly ReaderFootnote[]
  readonly spec: ReaderTextLayoutSpec
  readonly onTap: (footnote: ReaderFootnote, anchor: DOMRect) => void
}

/** The footnotes of a table or another block, which has no last word to put them behind. */
function FootnoteRow({ footnotes, spec, onTap }: FootnoteRowProps) {
  const { style, textDirection, textScale } = spec
  const sizes = measureReaderFootnoteBadges(footnotes, style, textDirection, textScale, browserTextLayout)
  return (
    <div class={styles.row}>
      {footnotes.map((footnote, index) => {
        const { width, height } = sizes[index]!
        return (
          <span key={footnote.footnoteNo} style={{ width: `${width}px`, height: `${height}px` }}>
            <ReaderFootnoteBadge footnote={footnote} spec={spec} onTap={onTap} />
          </span>
        )
      })}
    </div>
  )
}
