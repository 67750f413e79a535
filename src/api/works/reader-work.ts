/*
 * Turns the server's JSON about a work into typed models: the full detail, the shorter card and
 * the related book. A model's first argument reads fields out of the JSON map, and its second
 * derives further values from the fields already read. Detail and card spread the same shared
 * fields, so labels and shown language follow the same rules in both. Chapters take a second step
 * after parsing, because their language depends on values that stand on the work and not on the
 * chapter. Headings inside a chapter nest to any depth and are filtered level by level.
 */
import {
  type Json,
  jsonDoubleOrNull,
  jsonInt,
  jsonIntOrNull,
  jsonList,
  jsonMap,
  jsonStringOrNull,
  jsonTrimmed,
} from '../../core/json'
import {
  double,
  doubleOrNull,
  type Field,
  flag,
  int,
  intOrNull,
  list,
  looseFlag,
  type ModelOf,
  model,
  object,
  objectOrNull,
  text,
  textOrNull,
  texts,
  trimmed,
  trimmedOrNull,
  trimmedTexts,
  word,
} from '../../core/model'
import { projectedLocale } from '../../core/projected-locale'
import { CatalogClassification } from '../explore/classification'
import { ReaderAccessStatus, ReaderTrialBoundary } from '../reader/chapter/chapter-access'
import { firstWisher, WorkAttribution } from './work-attribution'

export const ReaderWorkTaxonomyItem = model({ key: text('key'), label: text('label') })
/**
 * The type has the same name as the value above, so one import brings both the parser and the type
 * of what it returns.
 */
export interface ReaderWorkTaxonomyItem extends ModelOf<typeof ReaderWorkTaxonomyItem> {}

export const ReaderWorkStats = model({
  readCount: int('read_count'),
  bookshelfCount: int('bookshelf_count'),
  commentCount: int('comment_count'),
})
export interface ReaderWorkStats extends ModelOf<typeof ReaderWorkStats> {}

export const ReaderWorkEndorsement = model({
  quote: text('quote'),
  endorserName: text('endorser_name'),
  endorserTitle: text('endorser_title'),
})
export interface ReaderWorkEndorsement extends ModelOf<typeof ReaderWorkEndorsement> {}

export const ReaderWorkEditionProfile = model(
  {
    firstPublication: trimmedOrNull('first_publication'),
    collectionTitle: trimmedOrNull('collection_title'),
    editionNote: trimmedOrNull('edition_note'),
    licenseNote: trimmedOrNull('license_note'),
  },
  { isEmpty: (profile) => Object.values(profile).every((value) => !value) },
)
export interface ReaderWorkEditionProfile extends ModelOf<typeof ReaderWorkEditionProfile> {}

/**
 * Fixes the order of distributionPercents: index 0 belongs to five stars, index 4 to one star.
 */
const stars = [5, 4, 3, 2, 1] as const

export const ReaderWorkRating = model(
  {
    average: double('average'),
    totalCount: int('total_count'),
    /** How often each number of stars was given. */
    distribution: (map): Readonly<Record<number, number>> => {
      // JSON keys are strings, so each is wrapped in a map of its own for jsonIntOrNull to read as
      // a number.
      const counts = jsonMap(map, 'distribution')
      const entries = Object.keys(counts).map((key) => [jsonIntOrNull({ key }, 'key'), jsonInt(counts, key)] as const)
      // Keys that give no whole number are dropped. Where two keys give the same number, the later
      // count wins.
      return Object.fromEntries(entries.filter(([key]) => key !== null))
    },
  },
  {
    /** The shares of 5, 4, 3, 2 and 1 stars. */
    distributionPercents: ({ distribution }): readonly number[] => {
      // The shares are taken of the counts in the distribution, not of totalCount, so the two may
      // disagree without pushing a share over 100. With { 5: 3, 4: 1 } the total is 4 and the
      // result is [75, 25, 0, 0, 0].
      const total = Object.values(distribution).reduce((sum, count) => sum + count, 0)
      // A total below 1 gives five zeros instead of a division by zero. Each share is rounded by
      // itself, so they need not add up to 100: three equal counts give 33 each, 99 together.
      return stars.map((star) => (total < 1 ? 0 : Math.round(((distribution[star] ?? 0) * 100) / total)))
    },
  },
)
export interface ReaderWorkRating extends ModelOf<typeof ReaderWorkRating> {}

/**
 * A missing paragraph_index becomes -1, which the filter in subItems rejects; a default of 0 would
 * send such a heading to the first paragraph. A missing source offset is allowed.
 */
const TocSubItem = model({
  label: trimmed('title'),
  paragraphIndex: int('paragraph_index', -1),
  sourceOffset: intOrNull('source_offset'),
  kind: trimmedOrNull('kind'),
  // The call has to wait inside a function: subItems is declared further down and itself needs
  // TocSubItem, so calling it while this model is being built would throw.
  children: (map): readonly ReaderWorkTocSubItem[] => subItems('children')(map),
})
/** A heading inside a chapter, for the directory. */
export interface ReaderWorkTocSubItem extends ModelOf<typeof TocSubItem> {}

/** Items without a place in the text lead nowhere and are left out, with all below them. */
const subItems = (key: string) =>
  list(
    key,
    TocSubItem,
    ({ label, paragraphIndex, sourceOffset }) => label !== '' && paragraphIndex >= 0 && (sourceOffset ?? 0) >= 0,
  )

const WorkChapter = model({
  chapterId: text('chapter_id'),
  chapterNo: int('chapter_no'),
  title: text('title'),
  sourceVersion: intOrNull('source_version'),
  projectionStatus: textOrNull('projection_status'),
  readingMinutes: intOrNull('reading_minutes'),
  /** "body", or a preface, an afterword and the like. */
  role: (map) => jsonTrimmed(map, 'chapter_role') || 'body',
  locked: looseFlag('locked'),
  /** Whether its text can be read at once; null when the server doesn't say. */
  bodyReady: (map) => (typeof map.body_ready === 'boolean' ? map.body_ready : null),
  groupTitle: trimmedOrNull('group_title'),
  subItems: subItems('sub_items'),
})

/** An entry of the table of contents. */
export interface ReaderWorkChapter extends ModelOf<typeof WorkChapter> {
  /** The language that its title is shown in. */
  readonly locale: string | null
}

const workChapters: Field<readonly ReaderWorkChapter[]> = (map) => {
  // Both languages are read from the work's map, since the chapters don't carry them. The
  // projection status is the chapter's own, so chapters of one list can end up with different
  // languages.
  const [locale, source] = [jsonStringOrNull(map, 'locale'), jsonStringOrNull(map, 'source_locale')]
  return jsonList(map, 'chapters', WorkChapter).map((chapter) => ({
    ...chapter,
    locale: projectedLocale(chapter.projectionStatus, locale, source),
  }))
}

/** What the directory prints before each title; 0 for none: prefaces and the like don't count. */
export function chapterDisplayNumbers(chapters: readonly ReaderWorkChapter[]): ReadonlyMap<string, number> {
  // Without prefaces and the like the server's own numbers are kept, gaps included. An empty list
  // also goes this way and gives an empty map.
  if (chapters.every(({ role }) => role === 'body')) {
    return new Map(chapters.map(({ chapterId, chapterNo }) => [chapterId, chapterNo]))
  }
  // As soon as one entry isn't a body, chapterNo is ignored and the bodies are counted from 1 in
  // list order. Preface, body, body, afterword gives 0, 1, 2, 0.
  let count = 0
  return new Map(chapters.map(({ chapterId, role }) => [chapterId, role === 'body' ? ++count : 0]))
}

/** What the detail and the card of a work share. */
const described = {
  workId: text('work_id'),
  title: text('title'),
  author: text('author'),
  summary: text('summary'),
  coverUrl: textOrNull('cover_url'),
  locale: textOrNull('locale'),
  sourceLocale: textOrNull('source_locale'),
  projectionStatus: textOrNull('projection_status'),
  accessStatus: word('access_status', ReaderAccessStatus, ''),
  trialBoundary: objectOrNull('trial_boundary', ReaderTrialBoundary),
  categoryKeys: texts('category_keys'),
  tagKeys: texts('tag_keys'),
  categories: list('categories', ReaderWorkTaxonomyItem),
  tags: list('tags', ReaderWorkTaxonomyItem),
  serializationStatus: textOrNull('serialization_status'),
  inBookshelf: flag('in_bookshelf'),
}

/**
 * The least that metadataLocale needs, so that it can serve the detail and the card alike.
 */
interface Localized {
  readonly projectionStatus: string | null
  readonly locale: string | null
  readonly sourceLocale: string | null
}

/** The language that title and summary are shown in. */
const metadataLocale = ({ projectionStatus, locale, sourceLocale }: Localized) =>
  projectedLocale(projectionStatus, locale, sourceLocale)

/**
 * Without items the keys are returned just as they came. Otherwise an item shows its label, or its
 * key when the label is empty, and drops out when both are: labels "Mystery" and "" with keys "m"
 * and "sea" give "Mystery" and "sea".
 */
const labels = (items: readonly ReaderWorkTaxonomyItem[], keys: readonly string[]): readonly string[] =>
  items.length === 0 ? keys : items.map(({ label, key }) => label || key).filter((text) => text !== '')

export const ReaderWorkDetailResponse = model(
  {
    ...described,
    originalTitle: textOrNull('original_title'),
    originalTitleRomanized: textOrNull('original_title_romanized'),
    subtitle: trimmedOrNull('subtitle'),
    alternateTitles: trimmedTexts('alternate_titles'),
    seriesLabel: trimmedOrNull('series_label'),
    editionProfile: objectOrNull('edition_profile', ReaderWorkEditionProfile),
    // Tells an answer that leaves the field out from one that has it. Only presence counts, so a
    // null in the JSON gives true.
    hasAccessStatus: (map) => 'access_status' in map,
    // The loose comparison covers a field that is absent as well as one that is null.
    endorsement: (map) => (map.endorsement == null ? null : ReaderWorkEndorsement(jsonMap(map, 'endorsement'))),
    attribution: objectOrNull('attribution', WorkAttribution),
    firstWisher,
    stats: object('stats', ReaderWorkStats),
    rating: object('rating', ReaderWorkRating),
    reviewTotalCount: object('review_summary', int('total_count')),
    chapters: workChapters,
  },
  {
    metadataLocale,
    categoryLabels: ({ categories, categoryKeys }) => labels(categories, categoryKeys),
    tagLabels: ({ tags, tagKeys }) => labels(tags, tagKeys),
    /** Where the reader opens a work that they haven't read yet. */
    defaultStartChapterId: ({ accessStatus, chapters }): string | null => {
      // Entries without an id can't be opened, so they are gone before anything is chosen.
      const named = chapters.filter(({ chapterId }) => chapterId !== '')
      const open = named.filter(({ locked }) => !locked)
      // Only a trial skips an open preface in favour of the first open body. Given an open preface
      // p, an open body a and a locked body b, a trial starts at a and any other status at p.
      const firstBody = accessStatus === 'trial' ? open.find(({ role }) => role === 'body') : undefined
      // Falls back step by step: the first open entry, then the first with an id even if it is
      // locked, then null for a work with no such entry.
      return (firstBody ?? open[0] ?? named[0])?.chapterId ?? null
    },
  },
)
export interface ReaderWorkDetailResponse extends ModelOf<typeof ReaderWorkDetailResponse> {}

/** A work as lists and trial cards show it. */
export const ReaderWorkCardResponse = model(
  {
    ...described,
    /** The first that has an id; what a trial falls back on. */
    firstChapterId: (map) => jsonList(map, 'chapters', text('chapter_id')).find((id) => id !== '') ?? null,
    ratingAverage: object('rating', doubleOrNull('average')),
    endorsementQuote: object('endorsement', textOrNull('quote')),
    /** Why it is recommended. */
    reasonText: trimmedOrNull('reason_text'),
    readingProgress: (map) => ratio(map, 'reading_progress'),
  },
  {
    metadataLocale,
    // The set drops a label that is both category and tag and keeps its first place, so categories
    // stay in front: "Sea", "Night" and "Night", "Rain" give "Sea", "Night", "Rain".
    taxonomyLabels: ({ categories, categoryKeys, tags, tagKeys }) => [
      ...new Set([...labels(categories, categoryKeys), ...labels(tags, tagKeys)]),
    ],
  },
)
export interface ReaderWorkCardResponse extends ModelOf<typeof ReaderWorkCardResponse> {}

/** A share from 0 to 1, or none. */
export function ratio(map: Json, key: string): number | null {
  const value = jsonDoubleOrNull(map, key)
  // Numbers outside the range are pulled to its ends: 1.2 gives 1 and -0.1 gives 0. NaN and the
  // infinities count as no value, so an infinite one does not become 1.
  return value === null || !Number.isFinite(value) ? null : Math.min(1, Math.max(0, value))
}

/** A book like another one. */
export const ReaderRelatedWork = model({
  workId: text('work_id'),
  title: text('title'),
  author: text('author'),
  coverUrl: textOrNull('cover_url'),
  classification: object('classification', CatalogClassification),
})
export interface ReaderRelatedWork extends ModelOf<typeof ReaderRelatedWork> {}
