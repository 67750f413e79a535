import type { PersonalLibraryUnit } from '../../../api/own-books/library-unit'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { textNow } from '../../../text/use-text'
import type { ReaderText } from '../../engine/values/reader-text'
import type { ReaderKnownSpot, ReaderSpot } from '../reader-place'
import { PersonalUnitParagraphMap } from './personal-unit-paragraph-map'

/** A unit of a reader's own book as pages are made from it. */
export interface OwnChapter extends ReaderText {
  readonly unit: PersonalLibraryUnit
  /** Leads from what is shown to what the server stores, and back. */
  readonly map: PersonalUnitParagraphMap
}

/** The locale is that of the book, in which all units are that aren't translated. */
export function ownChapterOf(unit: PersonalLibraryUnit, sourceLocale: string | null): OwnChapter {
  const { unitId, unitNo, title, body, illustrations, footnotes, view, locale } = unit
  const text = textNow(PersonalLibraryText)
  const map = PersonalUnitParagraphMap.parse({ unitId, text: body, emptyText: text.emptyUnit, images: illustrations })
  return {
    unit,
    map,
    chapterId: unitId,
    chapterNo: unitNo,
    title: text.unitLabel(title, unitNo),
    locale: (view === 'translated' && locale) || sourceLocale || null,
    mode: view === 'translated' ? 'translation' : 'source',
    paragraphs: map.uiParagraphs,
    footnotes: map.mapFootnotes(footnotes),
    inlineAnnotations: [],
    headerImageUrl: null,
    accessStatus: '',
    projectionId: null,
    projectionStatus: null,
    sourceVersion: null,
  }
}

/** Whoever looks for a place in an own book has one of its chapters. */
export const asOwnChapter = (chapter: ReaderText): OwnChapter => chapter as OwnChapter

/** For places that are told in stored paragraphs. */
export const spotInUnit =
  (find: (chapter: OwnChapter) => ReaderKnownSpot): ReaderSpot =>
  (chapter) =>
    find(asOwnChapter(chapter))
