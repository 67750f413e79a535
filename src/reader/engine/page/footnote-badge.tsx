import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { useText } from '../../../text/use-text'
import { TypesetText } from '../layout/typeset-text'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import { readerFootnoteBadgeLabel, readerFootnoteMarkerStyle } from './footnote-badge-size'
import styles from './trailing-boxes.module.css'

interface ReaderFootnoteBadgeProps {
  readonly footnote: ReaderFootnote
  readonly spec: ReaderTextLayoutSpec
  readonly onTap: (footnote: ReaderFootnote, anchor: DOMRect) => void
}

/** The small mark of a footnote behind its paragraph, in the room that was measured for it. */
export function ReaderFootnoteBadge({ footnote, spec, onTap }: ReaderFootnoteBadgeProps) {
  const text = useText(VarnelReaderPageText)
  const { style, textDirection: direction, textScale } = spec
  const marker = footnote.displayMarker
  return (
    <button
      type="button"
      class={styles.badge}
      aria-label={text.footnote({ marker })}
      onClick={({ currentTarget }) => onTap(footnote, currentTarget.getBoundingClientRect())}
      data-key={`reader-footnote-badge-${footnote.paragraphIndex}-${footnote.footnoteNo}`}
    >
      <TypesetText
        paragraph={{
          pieces: [{ text: readerFootnoteBadgeLabel(marker) }],
          style: readerFootnoteMarkerStyle(style, 'var(--reader-note-mark)', textScale),
          direction,
          align: 'start',
          width: null,
          textScale,
        }}
      />
    </button>
  )
}
