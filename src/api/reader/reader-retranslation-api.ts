import { type Json, jsonIntOrNull, jsonString, jsonText, withoutNulls } from '../../core/json'
import { int, intOrNull, list, type ModelOf, model, object, text, unlessFalse, word } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'

/** The text on the home page that a request comes from. */
export interface ReaderHomePreview {
  readonly projectionId: string | null
  readonly translationCandidateId: string | null
}

interface Paragraphs {
  readonly chapterId: string
  /** Of the text that the translation was made from. */
  readonly sourceVersion: number
  readonly paragraphStart: number
  /** Inclusive. */
  readonly paragraphEnd: number
  readonly preview?: ReaderHomePreview
}

/** Paragraphs to be translated anew. */
export interface ReaderRetranslationRange extends Paragraphs {
  readonly locale: string
  /** The reader selected more than can be translated at once. */
  readonly isCut: boolean
}

export const ReaderRetranslationRange = {
  key: ({ chapterId, locale, sourceVersion, paragraphStart, paragraphEnd, preview }: ReaderRetranslationRange) =>
    JSON.stringify([chapterId, locale, sourceVersion, paragraphStart, paragraphEnd, preview]),
}

export interface ReaderRetranslationRequest extends Paragraphs {
  readonly styleKey: string | null
  readonly instruction: string | null
}

export const ReaderRetranslationRequest = {
  toJson: (request: ReaderRetranslationRequest): Json => {
    const { preview, styleKey, instruction } = request
    const optional = {
      surface: preview ? 'home_preview' : null,
      projection_id: preview?.projectionId,
      translation_candidate_id: preview?.translationCandidateId,
      style_key: styleKey,
      instruction,
    }
    return {
      source_version: request.sourceVersion,
      paragraph_start: request.paragraphStart,
      paragraph_end: request.paragraphEnd,
      ...withoutNulls(optional),
    }
  },
}

const positive = (key: string, fallback: number) => (map: Json) => {
  const value = jsonIntOrNull(map, key)
  return value === null || value < 1 ? fallback : value
}

/** An empty text keeps its place: the texts belong to the paragraphs one by one. */
const bodies =
  (key: string) =>
  (map: Json): readonly string[] => {
    const value = map[key]
    return Array.isArray(value) ? value.map((body) => jsonText(body) ?? '') : []
  }

const statuses = ['queued', 'running', 'ready', 'failed', 'unknown', 'cancelled'] as const

/** One of several new translations of the same paragraphs. */
export const ReaderRetranslationVariant = model(
  {
    variantId: text('variant_id'),
    roundNo: int('round_no', 1),
    paragraphStart: int('paragraph_start'),
    paragraphEnd: int('paragraph_end'),
    status: word('status', statuses, 'unknown'),
    paragraphs: bodies('paragraphs'),
    /** What they take the place of. */
    baseParagraphs: bodies('base_paragraphs'),
    pollAfterMs: positive('poll_after_ms', 2000),
  },
  {
    isReady: ({ status, paragraphs, paragraphStart, paragraphEnd }) =>
      status === 'ready' && paragraphs.length === paragraphEnd - paragraphStart + 1,
    isPending: ({ status }) => status === 'queued' || status === 'running',
  },
)
export interface ReaderRetranslationVariant extends ModelOf<typeof ReaderRetranslationVariant> {}

const Selection = model({
  variantId: text('variant_id'),
  paragraphStart: int('paragraph_start'),
  /** Inclusive. */
  paragraphEnd: int('paragraph_end'),
  paragraphs: bodies('paragraphs'),
})
/** A range of paragraphs for which the reader adopted another translation. */
export interface ReaderRetranslationSelection extends ModelOf<typeof Selection> {}

/** What was adopted in a chapter, and the version of the source text it belongs to. */
export const ReaderRetranslationChapterVariants = model({
  sourceVersion: intOrNull('source_version'),
  selections: list('selections', Selection),
})
export interface ReaderRetranslationChapterVariants extends ModelOf<typeof ReaderRetranslationChapterVariants> {}

const Limits = model({
  maxParagraphs: positive('max_paragraphs', 5),
  maxInstructionChars: positive('max_instruction_chars', 200),
  /** 0 where nobody counts them. */
  dailyRounds: int('daily_rounds'),
  roundsUsedToday: int('rounds_used_today'),
})

const Style = model({
  key: text('key'),
  name: (map) => jsonString(map, 'name') || jsonString(map, 'key'),
  isAvailable: unlessFalse('available'),
})

/** How the server can translate, and how much. An empty answer holds what is usual. */
export const ReaderRetranslationStyles = model({
  styles: list('styles', Style, ({ key, isAvailable }) => key !== '' && isAvailable),
  limits: object('limits', Limits),
})
export interface ReaderRetranslationStyles extends ModelOf<typeof ReaderRetranslationStyles> {}

/** New translations of a few paragraphs, to a reader's wish. */
export class ReaderRetranslationApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'idempotency_key_reused',
    'retranslation_range_invalid',
    'retranslation_range_too_large',
    'retranslation_style_invalid',
    'retranslation_instruction_invalid',
    'retranslation_source_changed',
    'retranslation_base_unavailable',
    'retranslation_round_limit',
    'retranslation_daily_limit',
    'retranslation_in_progress',
    'retranslation_variant_not_found',
    'retranslation_variant_not_ready',
    'rights_not_available',
  ])

  create = (request: ReaderRetranslationRequest, idempotencyKey: string) =>
    this.write(
      'POST',
      apiPath`/api/v1/reader/chapters/${request.chapterId}/retranslations`,
      ReaderRetranslationVariant,
      { data: ReaderRetranslationRequest.toJson(request), headers: { 'Idempotency-Key': idempotencyKey } },
    )

  variant = (variantId: string) =>
    this.read(apiPath`/api/v1/reader/retranslations/${variantId}`, ReaderRetranslationVariant)

  /** All rounds of the same paragraphs. */
  thread = (variantId: string) =>
    this.read(apiPath`/api/v1/reader/retranslations/${variantId}/thread`, list('variants', ReaderRetranslationVariant))

  styles = () => this.read('/api/v1/reader/retranslation/styles', ReaderRetranslationStyles)

  /** What the reader has chosen to read in a chapter. */
  chapterVariants = (chapterId: string) =>
    this.read(apiPath`/api/v1/reader/chapters/${chapterId}/translation-variants`, ReaderRetranslationChapterVariants)

  select = (chapterId: string, variantId: string) =>
    this.write('PUT', choicePath(chapterId), ReaderRetranslationChapterVariants, {
      data: { variant_id: variantId },
    })

  unselect = (chapterId: string, variantId: string) =>
    this.write(
      'DELETE',
      apiPath`/api/v1/reader/chapters/${chapterId}/translation-variant-selections/${variantId}`,
      ReaderRetranslationChapterVariants,
    )
}

const choicePath = (chapterId: string) => apiPath`/api/v1/reader/chapters/${chapterId}/translation-variant-selections`

export const readerRetranslationApi = service(
  'ReaderRetranslationApi',
  () => new ReaderRetranslationApi(find(httpUtil)),
)
