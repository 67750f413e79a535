/*
 * Makes the slices of paragraphs that stand undivided on a page, as an illustration or a block.
 * Both cover the body from 0 to its length, and their types leave out the height, which the caller
 * has to add.
 */
import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderIllustration } from '../../../api/reader/chapter/illustration'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderBlockSlice, ReaderIllustrationSlice } from '../values/text-page'

const whole = (
  { paragraphId, paragraphIndex, body }: ReaderChapterParagraph,
  format: ReaderParagraphFormat | null,
) => ({
  paragraphId,
  paragraphIndex,
  start: 0,
  end: body.length,
  format,
  annotations: [],
})

export const readerIllustrationSlice = (
  paragraph: ReaderChapterParagraph,
  format: ReaderParagraphFormat | null,
  illustration: ReaderIllustration,
): Omit<ReaderIllustrationSlice, 'illustrationHeight'> => ({
  ...whole(paragraph, format),
  kind: 'illustration',
  illustration,
})

/**
 * The format is set again after the spread because the shared part types it as nullable, while a
 * block slice promises one.
 */
export const readerBlockSlice = (
  paragraph: ReaderChapterParagraph,
  format: ReaderParagraphFormat,
): Omit<ReaderBlockSlice, 'blockHeight'> & { readonly format: ReaderParagraphFormat } => ({
  ...whole(paragraph, format),
  format,
  kind: 'block',
  blockText: paragraph.body,
  inlineStyles: paragraph.inlineStyles,
  mediaRuns: paragraph.mediaRuns,
})
