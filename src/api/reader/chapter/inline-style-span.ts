import { jsonString } from '../../../core/json'
import { type Field, int, list, type ModelOf, model, trimmed, trimmedOrNull } from '../../../core/model'

/** A run of source typography inside a text: [startOffset, endOffset) in UTF-16 units of that text. */
export const ReaderInlineStyleSpan = model({
  startOffset: int('start_offset'),
  endOffset: int('end_offset'),
  /** Kinds the reader doesn't draw are kept as they came. */
  kind: trimmed('kind'),
  rubyText: trimmedOrNull('ruby_text'),
  value: trimmedOrNull('value'),
})
export interface ReaderInlineStyleSpan extends ModelOf<typeof ReaderInlineStyleSpan> {}

/** The styles of a paragraph's or a footnote's body, without those that don't fit it. */
export const inlineStylesOfBody: Field<readonly ReaderInlineStyleSpan[]> = (map) => {
  const { length } = jsonString(map, 'body')
  return list(
    'inline_styles',
    ReaderInlineStyleSpan,
    ({ startOffset, endOffset, kind, rubyText }) =>
      startOffset >= 0 &&
      startOffset < endOffset &&
      endOffset <= length &&
      kind !== '' &&
      (kind !== 'ruby' || rubyText !== null),
  )(map)
}
