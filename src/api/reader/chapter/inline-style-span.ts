import { type Json, jsonInt, jsonList, jsonMap, jsonString, jsonTrimmedOrNull } from '../../../core/json'

/** A run of source typography inside a text: [startOffset, endOffset) in UTF-16 units of that text. */
export interface ReaderInlineStyleSpan {
  readonly startOffset: number
  readonly endOffset: number
  /** Kinds the reader doesn't draw are kept as they came. */
  readonly kind: string
  readonly rubyText: string | null
  readonly value: string | null
}

export const ReaderInlineStyleSpan = {
  fromJson: (json: unknown): ReaderInlineStyleSpan => {
    const map = jsonMap(json)
    return {
      startOffset: jsonInt(map, 'start_offset'),
      endOffset: jsonInt(map, 'end_offset'),
      kind: jsonString(map, 'kind').trim(),
      rubyText: jsonTrimmedOrNull(map, 'ruby_text'),
      value: jsonTrimmedOrNull(map, 'value'),
    }
  },

  isValidFor: (span: ReaderInlineStyleSpan, bodyLength: number): boolean =>
    span.startOffset >= 0 &&
    span.startOffset < span.endOffset &&
    span.endOffset <= bodyLength &&
    span.kind !== '' &&
    (span.kind !== 'ruby' || span.rubyText !== null),

  /** The spans in "inline_styles" that fit the body they belong to. */
  listFor: (map: Json, body: string): readonly ReaderInlineStyleSpan[] =>
    jsonList(map, 'inline_styles', ReaderInlineStyleSpan.fromJson).filter((span) =>
      ReaderInlineStyleSpan.isValidFor(span, body.length),
    ),
}
