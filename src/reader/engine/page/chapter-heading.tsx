import { VarnelReaderChapterHeadingText } from '../../../text/groups/reader/chapter-heading-text'
import { useText } from '../../../text/use-text'
import type { TextStyle } from '../../look/text-style'
import { ReaderIllustrationBlock } from '../illustrations/illustration-block'
import { TextAudience } from '../layout/text-audience'
import { TypesetText } from '../layout/typeset-text'
import { makeSelectable } from '../selection/selectable-text'
import { useChapterOrdinal } from '../typography/chapter-ordinal'
import type { ReaderChapterHeading } from '../values/chapter-heading'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import { ChapterRule } from './chapter-end-mark'
import { readerChapterHeadingSpace, readerChapterOrdinalStyle, readerChapterTitleStyle } from './chapter-heading-height'

interface ReaderChapterHeadingBlockProps {
  readonly heading: ReaderChapterHeading
  readonly spec: Pick<ReaderTextLayoutSpec, 'width' | 'style' | 'textScale' | 'textDirection'>
}

const { belowOrdinal, belowTitle, belowRule, belowImage } = readerChapterHeadingSpace

/** The top of a chapter's first page, exactly as tall as was measured. */
export function ReaderChapterHeadingBlock({ heading, spec }: ReaderChapterHeadingBlockProps) {
  const { displayNumber, title, headerImage, imageHeight } = heading
  const { width, textScale, textDirection: direction } = spec
  const text = useText(VarnelReaderChapterHeadingText)
  const ordinal = useChapterOrdinal()
  const line = (words: string, style: TextStyle, color: string, room: number | null) => (
    <TypesetText
      paragraph={{
        pieces: [{ text: words }],
        style: { ...style, color },
        direction,
        align: 'start',
        width: room,
        textScale,
      }}
    />
  )
  return (
    <header dir={direction}>
      <TextAudience.Provider value={(laidOut) => makeSelectable({ laidOut, content: laidOut.content })}>
        {displayNumber > 0 && (
          <div style={{ marginBlockEnd: `${belowOrdinal}px` }}>
            {line(ordinal(displayNumber), readerChapterOrdinalStyle(), 'var(--reader-note-mark)', null)}
          </div>
        )}
        {title !== '' && (
          // Evened out, a title has as many lines as were measured, and none of a single character.
          <h1 style={{ marginBlockEnd: `${belowTitle}px`, textWrap: 'balance' }}>
            {line(title, readerChapterTitleStyle(spec.style.locale), 'var(--reader-text-primary)', width)}
          </h1>
        )}
      </TextAudience.Provider>
      <div style={{ paddingBlockEnd: `${belowRule}px` }}>
        <ChapterRule />
      </div>
      {headerImage !== null && imageHeight > 0 && (
        <div style={{ paddingBlockEnd: `${belowImage}px` }}>
          <ReaderIllustrationBlock
            illustration={{ sha256: '', alt: text.headerImageLabel, width: 0, height: 0, url: headerImage }}
            height={imageHeight}
            fit="cover"
            rounded
          />
        </div>
      )}
    </header>
  )
}
