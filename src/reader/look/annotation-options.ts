import type { ReaderInlineAnnotation } from '../../api/reader/chapter/text-marks'

/** Notes on the text stand between its lines as cards, or wait behind a tap on the words they belong to. */
export const ReaderMentionDisplay = { inlineCard: 'inlineCard', bubble: 'bubble' } as const
export type ReaderMentionDisplay = (typeof ReaderMentionDisplay)[keyof typeof ReaderMentionDisplay]

export interface ReaderAnnotationOptions {
  readonly mentionDisplay: ReaderMentionDisplay
}

export const ReaderAnnotationOptions = {
  defaults: { mentionDisplay: 'inlineCard' } as ReaderAnnotationOptions,

  /** A note that lost its words to another translation has nothing left to tap. */
  showsInlineCard: (options: ReaderAnnotationOptions, note: ReaderInlineAnnotation): boolean =>
    note.rangeDetached || options.mentionDisplay === 'inlineCard',
}
