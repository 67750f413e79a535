import {
  date,
  double,
  type Field,
  flag,
  int,
  list,
  type ModelOf,
  model,
  object,
  objectOrNull,
  text,
  textOrNull,
  word,
} from '../../core/model'

/** In which text a book is read: as it was imported, in a translation, or in both. */
export type PersonalLibraryViewMode = 'source' | 'translated' | 'bilingual' | 'unknown'
const viewModes = ['source', 'translated', 'bilingual', 'unknown'] as const
export const viewMode = (key: string): Field<PersonalLibraryViewMode> => word(key, viewModes, 'unknown')

/** Where the reader stands in a book. */
export const PersonalLibraryReadingState = model({
  unitId: textOrNull('unit_id'),
  /** Characters of the unit before the place. */
  offset: int('offset'),
  /** Of the whole book, from 0 to 1. */
  progressRatio: (map) => Math.min(Math.max(double('progress_ratio')(map), 0), 1),
  viewMode: viewMode('view_mode'),
  viewLocale: textOrNull('view_locale'),
  clientUpdatedAt: date('client_updated_at'),
})
export interface PersonalLibraryReadingState extends ModelOf<typeof PersonalLibraryReadingState> {}

/** What a device tells of where its reader stands. */
export interface PersonalLibraryReadingStateDraft extends PersonalLibraryReadingState {
  readonly clientUpdatedAt: Date
  readonly deviceId: string
}

/** The server's state afterwards: not the one that was sent where another device has told a later one. */
export const PersonalLibraryReadingStateResult = model({
  applied: flag('applied'),
  readingState: objectOrNull('reading_state', PersonalLibraryReadingState),
})
export interface PersonalLibraryReadingStateResult extends ModelOf<typeof PersonalLibraryReadingStateResult> {}

const translationStates = ['active', 'paused', 'inactive', 'cancelled', 'unknown'] as const

/** A book that a reader has imported, or that its owner shares with them. */
export const PersonalLibraryBook = model(
  {
    bookId: text('book_id'),
    role: word('role', ['owner', 'recipient', 'unknown'], 'unknown'),
    title: text('title'),
    authorName: text('author_name'),
    format: text('format'),
    sourceLocale: text('source_locale'),
    /** "fallback" where no chapters were found and the text was cut by length. */
    chapterizationStatus: text('chapterization_status'),
    unitCount: int('unit_count'),
    totalDisplayChars: int('total_display_chars'),
    /** Rises with every change of the book on the server. */
    syncVersion: int('sync_version'),
    translatedUnits: int('translated_units'),
    readingState: objectOrNull('reading_state', PersonalLibraryReadingState),
    translationLocale: textOrNull('translation_locale'),
    translationState: word('translation_state', translationStates, 'unknown'),
    /** Who shares it, for a book that isn't the reader's own. */
    sharedBy: textOrNull('shared_by'),
    updatedAt: date('updated_at'),
    coverSha256: textOrNull('cover_sha256'),
  },
  { isOwner: ({ role }) => role === 'owner' },
)
export interface PersonalLibraryBook extends ModelOf<typeof PersonalLibraryBook> {}

const TranslationProgress = model({
  translatableUnits: int('translatable_units'),
  readyUnits: int('ready_units'),
  inProgressUnits: int('in_progress_units'),
  deferredUnits: int('deferred_units'),
  failedUnits: int('failed_units'),
})

/** A book's translation into one language. */
export const PersonalLibraryTranslation = model({
  translationId: text('translation_id'),
  targetLocale: text('target_locale'),
  /** "script_conversion" where only the script of one language changes. */
  method: text('method'),
  /** Whether all is translated at once, or each unit when it is opened. */
  mode: word('mode', ['on_read', 'whole_book', ''], ''),
  status: word('status', translationStates, 'unknown'),
  progress: object('progress', TranslationProgress),
})
export interface PersonalLibraryTranslation extends ModelOf<typeof PersonalLibraryTranslation> {}

/** A language in which some of the book can be read now. */
const ReadableTranslation = model({ locale: text('locale'), translatedUnits: int('translated_units') })

const languageMatches = ['same', 'script_variant', 'different', 'uncertain', 'unsupported', 'unknown'] as const

/** How the language of a book relates to that of its reader. */
export const PersonalLibraryLanguageComparison = model({
  readerLocale: text('reader_locale'),
  languageMatch: word('language_match', languageMatches, 'unknown'),
  translationSuggested: flag('translation_suggested'),
  translationAvailable: flag('translation_available'),
})
export interface PersonalLibraryLanguageComparison extends ModelOf<typeof PersonalLibraryLanguageComparison> {}

const unitTranslationStatuses = [
  ...['not_started', 'queued', 'translating', 'ready', 'deferred', 'failed', 'not_applicable'],
  ...['unavailable', 'not_shared_yet', ''],
] as const

/** How far a unit is translated. Null where nobody asked for a translation; empty for a word of a newer server. */
export type PersonalLibraryUnitTranslationStatus = (typeof unitTranslationStatuses)[number]
export const unitTranslationStatus: Field<PersonalLibraryUnitTranslationStatus | null> = (map) =>
  map.translation_status == null ? null : word('translation_status', unitTranslationStatuses, '')(map)

/** One line of a book's directory. */
export const PersonalLibraryUnitSummary = model({
  unitId: text('unit_id'),
  unitNo: int('unit_no'),
  title: text('title'),
  displayCount: int('display_count'),
  /** A title page, a table of contents and the like. */
  boilerplate: flag('boilerplate'),
  translationStatus: unitTranslationStatus,
})
export interface PersonalLibraryUnitSummary extends ModelOf<typeof PersonalLibraryUnitSummary> {}

export const PersonalLibraryBookDetail = model(
  {
    book: object('book', PersonalLibraryBook),
    language: objectOrNull('language', PersonalLibraryLanguageComparison),
    translations: list('translations', PersonalLibraryTranslation),
    readableTranslations: list('readable_translations', ReadableTranslation),
    /** In reading order. */
    units: (map) => list('units', PersonalLibraryUnitSummary)(map).toSorted((a, b) => a.unitNo - b.unitNo),
  },
  {
    currentTranslation: ({ translations }) =>
      translations.find(({ status }) => status === 'active' || status === 'paused') ?? null,
  },
)
export interface PersonalLibraryBookDetail extends ModelOf<typeof PersonalLibraryBookDetail> {}
