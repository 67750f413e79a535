import { type Json, jsonInt, jsonString } from '../../core/json'
import { int, type ModelOf, model, objects, text, textOrNull } from '../../core/model'
import type { ReaderIllustration } from '../reader/chapter/illustration'
import { readerFootnotes } from '../reader/chapter/text-marks'
import { unitTranslationStatus, viewMode } from './library-book'

/** Its bytes are asked for by digest (`ReaderLibraryApi.unitImage`): it has no address. */
const picture = (map: Json): ReaderIllustration => ({
  sha256: jsonString(map, 'sha256'),
  width: jsonInt(map, 'width'),
  height: jsonInt(map, 'height'),
  alt: '',
  url: null,
})

/** A chapter of a reader's own book, in one of its texts. */
export const PersonalLibraryUnit = model({
  unitId: text('unit_id'),
  unitNo: int('unit_no'),
  title: text('title'),
  /** Paragraphs with empty lines between them; pictures stand in it as they do in a work's chapter. */
  body: text('body'),
  /** By digest. */
  illustrations: (map): ReadonlyMap<string, ReaderIllustration> =>
    new Map(
      objects(
        'illustrations',
        picture,
      )(map)
        .filter(({ sha256 }) => sha256 !== '')
        .map((it) => [it.sha256, it]),
    ),
  footnotes: readerFootnotes,
  /** Which text this is, whatever was asked for. */
  view: viewMode('view'),
  locale: textOrNull('locale'),
  translationStatus: unitTranslationStatus,
  previousUnitId: textOrNull('previous_unit_id'),
  nextUnitId: textOrNull('next_unit_id'),
})
export interface PersonalLibraryUnit extends ModelOf<typeof PersonalLibraryUnit> {}
