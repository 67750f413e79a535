import { isJsonObject, type Json, jsonDateTime, jsonMap } from '../../core/json'
import {
  int,
  intOrNull,
  looseWord,
  type ModelOf,
  model,
  text,
  trimmed,
  trimmedOrNull,
  trimmedTexts,
  word,
} from '../../core/model'
import { invalidResponse } from '../../net/backend-api-error'
import { requiredClassificationKeys, requiredText } from '../explore/classification'

const status = looseWord('status', ['draft', 'approved', 'published', 'archived', 'deleted'], null)
const publicationStatus = word('publication_status', ['draft', 'review_hold', 'published', 'archived', 'deleted'], null)
const serializationStatus = looseWord('serialization_status', ['serializing', 'completed', 'hiatus'], null)

/** What the server lets the author do now, in its own words. */
const actions = ({ allowed_actions: value }: Json): readonly string[] =>
  Array.isArray(value) ? value.filter((action) => typeof action === 'string' && action !== '') : []

/** Null for what is no whole number from 0 on. */
const count =
  (key: string) =>
  (map: Json): number | null => {
    const value = map[key]
    return Number.isInteger(value) && Number(value) >= 0 ? Number(value) : null
  }

interface Standing {
  readonly publicationStatus: string | null
  readonly reviewStatus: string | null
  readonly status: string | null
}

/** The review of what is out already is another matter. */
const isRejected = ({ reviewStatus, publicationStatus }: Standing) =>
  reviewStatus === 'rejected' && (publicationStatus === 'draft' || publicationStatus === 'review_hold')
const isPublished = ({ publicationStatus, status }: Standing) => (publicationStatus ?? status) === 'published'

/** A work as its author sees it. */
export const AuthorWork = model(
  {
    workId: text('work_id'),
    commercialType: trimmedOrNull('commercial_type'),
    priceMicros: intOrNull('price_micros'),
    publicationStatus,
    reviewStatus: trimmedOrNull('review_status'),
    decisionReason: trimmed('decision_reason'),
    /** Rises with every change; a change names the version that it was made on. */
    rowVersion: count('row_version'),
    allowedActions: actions,
    title: text('title'),
    creatorSummary: text('creator_summary'),
    status,
    sourceLocale: trimmedOrNull('source_locale'),
    chapterCount: int('chapter_count'),
    readerCount: count('unique_reader_count'),
    updatedAt: (map): Date | null =>
      jsonDateTime(map, 'updated_at') ?? jsonDateTime(map, 'reviewed_at') ?? jsonDateTime(map, 'review_submitted_at'),
    tags: trimmedTexts('tags'),
    serializationStatus,
  },
  {
    /** Where it stands, in the word that names its text. */
    standing: (work) => {
      if (isRejected(work)) return 'rejected'
      return work.publicationStatus === 'review_hold' ? 'reviewing' : work.status
    },
    isRejected,
    isPublished,
    isDraft: ({ publicationStatus, status }) => (publicationStatus ?? status) === 'draft',
    canContinueSerial: (work) => isPublished(work) && work.serializationStatus === 'serializing',
    /** Only these are sold for coins. */
    isCoinWork: ({ commercialType, priceMicros }) => commercialType === 'paid' && priceMicros === 0,
  },
)
export interface AuthorWork extends ModelOf<typeof AuthorWork> {}

export type AuthorSerializationStatus = NonNullable<AuthorWork['serializationStatus']>

/** The server has published it, but readers see it only once the chapter before it is out. */
export const waitsForPrevious = (map: Json): boolean => map.publish_wait === 'previous_chapter'

export const AuthorChapter = model({
  chapterId: text('chapter_id'),
  revisionId: trimmedOrNull('revision_id'),
  reviewStatus: trimmedOrNull('review_status'),
  allowedActions: actions,
  waitsForPrevious,
  chapterNo: int('chapter_no'),
  title: text('title'),
  status,
  wordCount: int('word_count'),
})
export interface AuthorChapter extends ModelOf<typeof AuthorChapter> {}

export interface AuthorWorkDetail {
  readonly work: AuthorWork
  readonly chapters: readonly AuthorChapter[]
}

export const AuthorWorkDetail = (map: Json): AuthorWorkDetail => ({
  work: AuthorWork(jsonMap(map, 'work')),
  chapters: (Array.isArray(map.chapters) ? map.chapters : [])
    .filter(isJsonObject)
    .map(AuthorChapter)
    .sort((a, b) => a.chapterNo - b.chapterNo),
})

/** What a work costs: one price when its author sets it, perhaps both when the server tells it. */
export const AuthorCoinPricing = model({
  chapterPriceCoins: intOrNull('chapter_price_coins'),
  workUnlockPriceCoins: intOrNull('work_unlock_price_coins'),
})
export interface AuthorCoinPricing extends ModelOf<typeof AuthorCoinPricing> {}

function requiredCount(map: Json, key: string): number {
  const value = count(key)(map)
  if (value === null) throw invalidResponse()
  return value
}

/** What the catalogue has found out about a work by reading it. */
export function CatalogClassificationJob(map: Json) {
  const { source_current } = map
  if (typeof source_current !== 'boolean') throw invalidResponse()
  return {
    workId: requiredText(map, 'work_id'),
    status: requiredText(map, 'status'),
    /** Names the text that was read. */
    sourceFingerprint: requiredText(map, 'source_fingerprint'),
    /** Whether the work still has that text. */
    sourceCurrent: source_current,
    sampleCount: requiredCount(map, 'sample_count'),
    sampledUtf16: requiredCount(map, 'sampled_utf16'),
    candidateCount: requiredCount(map, 'candidate_count'),
    adoptedKeys: requiredClassificationKeys(map.adopted_keys),
  }
}
export interface CatalogClassificationJob extends ReturnType<typeof CatalogClassificationJob> {}
