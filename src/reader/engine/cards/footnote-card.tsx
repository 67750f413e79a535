import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { textScale } from '../../../platform/screen'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { useText } from '../../../text/use-text'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import { uiTextStyle } from '../../look/design-text-style'
import { textCss } from '../layout/text-css'
import { readerFootnoteBadgeLabel } from '../page/footnote-badge-size'
import { readerInlineMetricStyleFor } from '../typography/inline-metric-style'
import { readerSpansCovering } from '../typography/inline-style-list'
import { readerTextRun } from '../typography/run-pieces'
import { NoteCard, NoteTitle } from './note-card'
import styles from './note-card.module.css'

export function ReaderFootnoteCard({ footnote }: { readonly footnote: ReaderFootnote }) {
  const text = useText(VarnelReaderAnnotationText)
  const place = footnote.isEndnote ? text.endnotes : text.footnoteLabel
  return (
    <NoteCard scrollable data-key="reader-footnote-card">
      <NoteTitle
        label={text.sourceNoteRole(footnote.sourceRole ?? '') ?? place}
        title={readerFootnoteBadgeLabel(footnote.displayMarker)}
      />
      <p class={styles.text} dir={VarnelTypographyLocale.directionOfTag(footnote.locale)}>
        <FootnoteBody footnote={footnote} />
      </p>
    </NoteCard>
  )
}

function FootnoteBody({ footnote: { body, inlineStyles } }: { readonly footnote: ReaderFootnote }) {
  const base = uiTextStyle('text4', 400)
  const cuts = new Set([0, body.length, ...inlineStyles.flatMap((span) => [span.startOffset, span.endOffset])])
  const offsets = [...cuts].sort((a, b) => a - b)
  return offsets.slice(1).map((end, index) => {
    const start = offsets[index]!
    const spans = readerSpansCovering(inlineStyles, start, end)
    const runStyle = readerInlineMetricStyleFor(spans, base)
    const { text, style } = readerTextRun(body.slice(start, end), spans, { runStyle, paragraphStyle: base })
    return style ? (
      <span key={start} style={textCss(style, textScale.value)} lang={style.locale}>
        {text}
      </span>
    ) : (
      text
    )
  })
}
