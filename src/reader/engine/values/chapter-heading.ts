import { splitChapterTitle } from '../../../text/chapter-title'
import type { ReaderText } from './reader-text'

/** What stands at the top of a chapter's first page. */
export interface ReaderChapterHeading {
  /** The number on the line above the title; below 1 there is no such line. */
  readonly displayNumber: number
  readonly title: string
  readonly headerImage: string | null
  /** The picture shows only where it was given a height. */
  readonly imageHeight: number
}

export const ReaderChapterHeading = {
  /**
   * A leading ordinal such as 第十二章 goes from the title to the line above it, unless the caller says with a 0 that
   * this chapter isn't counted.
   */
  of(
    chapter: ReaderText,
    { displayNumber, withImage = true }: { readonly displayNumber?: number | null; readonly withImage?: boolean } = {},
  ): ReaderChapterHeading | null {
    const headerImage = withImage ? chapter.headerImageUrl : null
    const split = displayNumber === 0 ? { number: 0, rest: chapter.title.trim() } : splitChapterTitle(chapter.title)
    const number = displayNumber ?? (chapter.chapterNo >= 1 ? chapter.chapterNo : split.number)
    if (number < 1 && split.rest === '' && headerImage === null) return null
    return { displayNumber: number, title: split.rest, headerImage, imageHeight: 0 }
  },

  withImageHeight: (heading: ReaderChapterHeading, imageHeight: number): ReaderChapterHeading =>
    heading.headerImage === null ? heading : { ...heading, imageHeight },
}
