import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { useText } from '../../../text/use-text'
import { TypesetText } from '../layout/typeset-text'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import styles from './chapter-end-mark.module.css'
import { readerChapterEndLabelStyle, readerChapterEndSpace, readerChapterRule } from './chapter-heading-height'

/** The short thick line of a chapter's heading and of its end. */
export const ChapterRule = () => (
  <div class={styles.rule} style={{ width: `${readerChapterRule.width}px`, height: `${readerChapterRule.height}px` }} />
)

interface ReaderChapterEndMarkProps {
  readonly spec: Pick<ReaderTextLayoutSpec, 'textScale' | 'textDirection'>
}

/** Below a chapter's last words, where there is room for it. */
export function ReaderChapterEndMark({ spec: { textScale, textDirection: direction } }: ReaderChapterEndMarkProps) {
  const text = useText(VarnelReaderPageText)
  const style = { ...readerChapterEndLabelStyle(), color: 'var(--reader-note-mark)' }
  const { above, belowRule } = readerChapterEndSpace
  return (
    <div class={styles.mark} style={{ paddingBlockStart: `${above}px`, gap: `${belowRule}px` }}>
      <ChapterRule />
      {/* Also the last letter has its distance behind it; without one before the first the words would stand aside. */}
      <div style={{ paddingInlineStart: `${style.letterSpacing}px` }}>
        <TypesetText
          paragraph={{
            pieces: [{ text: text.chapterFinished }],
            style,
            direction,
            align: 'start',
            width: null,
            textScale,
          }}
        />
      </div>
    </div>
  )
}
