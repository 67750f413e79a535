import type { ReaderFootnote } from '../../../api/reader/chapter/footnote'
import { browserTextLayout } from '../layout/browser-text-layout'
import { measureReaderFootnoteBadges } from '../pagination/footnote-badge'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import { ReaderFootnoteBadge } from './footnote-badge'
import styles from './trailing-boxes.module.css'

interface FootnoteRowProps {
  readonly footnotes: readonly ReaderFootnote[]
  readonly spec: ReaderTextLayoutSpec
  readonly onTap: (footnote: ReaderFootnote, anchor: DOMRect) => void
}

/** The footnotes of a table or another block, which has no last word to put them behind. */
export function FootnoteRow({ footnotes, spec, onTap }: FootnoteRowProps) {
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
