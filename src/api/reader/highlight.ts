import { type Json, jsonMap, withoutNulls } from '../../core/json'
import {
  date,
  type Field,
  flag,
  int,
  intOrNull,
  type ModelOf,
  model,
  pageOf,
  text,
  trimmedOrNull,
  unlessFalse,
  word,
} from '../../core/model'
import { ReaderAnnotationScope } from './annotation-scope'

/** Whether a highlight's words are still where they were marked. */
const anchorStatuses = ['active', 'relocated', 'orphaned', 'pending'] as const
export type ReaderHighlightAnchorStatus = (typeof anchorStatuses)[number]

/** A passage that the reader marked, in a chapter of a work or in a unit of a book of their own. */
export const ReaderHighlight = model(
  {
    highlightId: text('highlight_id'),
    workId: text('work_id'),
    chapterId: text('chapter_id'),
    workTitle: text('work_title'),
    chapterTitle: text('chapter_title'),
    chapterNo: int('chapter_no'),
    selectedText: text('selected_text'),
    noteBody: text('note_body'),
    colorKey: trimmedOrNull('color_key'),
    sourceLocale: trimmedOrNull('source_locale'),
    status: text('status'),
    createdAt: date('created_at'),
    updatedAt: date('updated_at'),
    deletedAt: date('deleted_at'),
    paragraphId: text('paragraph_id'),
    paragraphIndex: int('paragraph_index'),
    selectionStartOffset: int('selection_start_offset'),
    selectionEndOffset: int('selection_end_offset'),
    /** The id the client chose when it created the highlight. */
    clientId: trimmedOrNull('client_id'),
    /** Shared by the highlights that one selection over several paragraphs made. */
    groupId: trimmedOrNull('group_id'),
    textPrefix: text('text_prefix'),
    textSuffix: text('text_suffix'),
    paragraphContentHash: trimmedOrNull('paragraph_content_hash'),
    /** The translation that the offsets refer to. */
    projectionId: trimmedOrNull('projection_id'),
    sourceVersion: intOrNull('source_version'),
    retranslationVariantId: trimmedOrNull('retranslation_variant_id'),
    anchorStatus: word('anchor_status', anchorStatuses, 'active'),
    available: unlessFalse('available'),
    /** Empty for a highlight in a work. */
    personalBookId: text('personal_book_id'),
    personalUnitId: text('personal_unit_id'),
  },
  {
    hasNote: ({ noteBody }) => noteBody.trim() !== '',
    /** Created on this device and not yet confirmed by the server. */
    isLocal: ({ highlightId }) => highlightId.startsWith('local:'),
    isDeleted: ({ status, deletedAt }) => status === 'deleted' || deletedAt !== null,
    /** The text it lies in: a unit of a personal book, or a chapter. */
    containerId: ({ personalBookId, personalUnitId, chapterId }) => (personalBookId ? personalUnitId : chapterId),
    /** What the store keeps together: a personal book's highlights, or a work's. */
    ownerKey: ({ personalBookId, workId }) =>
      personalBookId ? ReaderAnnotationScope.personalKey(personalBookId) : workId,
  },
)
export interface ReaderHighlight extends ModelOf<typeof ReaderHighlight> {}

/** Answers to a change wrap the record and may repeat newer values outside it. */
export const readerHighlightIn: Field<ReaderHighlight> = (answer) =>
  ReaderHighlight({ ...jsonMap(answer, 'highlight'), ...answer })

export const ReaderHighlightListResponse = model({
  ...pageOf(readerHighlightIn),
  total: int('total'),
  noteCount: intOrNull('note_count'),
  fullResyncRequired: flag('full_resync_required'),
  /** Goes back to the server as it came, to ask for what changed since. */
  serverTime: trimmedOrNull('server_time'),
})

/** A highlight to be made, within one paragraph. */
export interface ReaderHighlightCreateRequest
  extends Pick<
    ReaderHighlight,
    | 'workId'
    | 'chapterId'
    | 'paragraphId'
    | 'personalBookId'
    | 'personalUnitId'
    | 'paragraphIndex'
    | 'selectionStartOffset'
    | 'selectionEndOffset'
    | 'selectedText'
    | 'sourceLocale'
    | 'groupId'
    | 'textPrefix'
    | 'textSuffix'
    | 'paragraphContentHash'
    | 'projectionId'
    | 'sourceVersion'
    | 'retranslationVariantId'
  > {
  /** Stays the same when the request is sent again, so that nothing is made twice. */
  readonly clientId: string
}

export const ReaderHighlightCreateRequest = {
  scope: ({
    personalBookId,
    workId,
  }: Pick<ReaderHighlightCreateRequest, 'personalBookId' | 'workId'>): ReaderAnnotationScope =>
    personalBookId === '' ? ReaderAnnotationScope.work(workId) : ReaderAnnotationScope.personalBook(personalBookId),

  toJson(request: ReaderHighlightCreateRequest): Json {
    const owner =
      request.personalBookId === ''
        ? { work_id: request.workId, chapter_id: request.chapterId }
        : { personal_book_id: request.personalBookId, personal_unit_id: request.personalUnitId }
    return withoutNulls({
      client_id: request.clientId,
      ...owner,
      paragraph_id: request.paragraphId || null,
      paragraph_index: request.paragraphIndex,
      selection_start_offset: request.selectionStartOffset,
      selection_end_offset: request.selectionEndOffset,
      selected_text: request.selectedText,
      color_key: 'yellow',
      source_locale: request.sourceLocale,
      group_id: request.groupId,
      text_prefix: request.textPrefix || null,
      text_suffix: request.textSuffix || null,
      paragraph_content_hash: request.paragraphContentHash,
      projection_id: request.projectionId,
      source_version: request.sourceVersion,
      retranslation_variant_id: request.retranslationVariantId,
    })
  },

  /** What is shown until the server has answered. */
  toLocalHighlight(request: ReaderHighlightCreateRequest, now: Date): ReaderHighlight {
    const json = ReaderHighlightCreateRequest.toJson(request)
    const time = now.toISOString()
    const highlight_id = `local:${request.clientId}`
    return ReaderHighlight({ ...json, highlight_id, status: 'active', created_at: time, updated_at: time })
  },
}

/** A change to a highlight: its note, its colour, or its place in a changed text. */
export interface ReaderHighlightUpdateRequest {
  readonly noteBody?: string
  readonly colorKey?: string
  readonly selectionStartOffset?: number
  readonly selectionEndOffset?: number
  readonly paragraphContentHash?: string | null
  readonly projectionId?: string | null
  readonly sourceVersion?: number | null
  readonly anchorStatus?: ReaderHighlightAnchorStatus
}

export const ReaderHighlightUpdateRequest = {
  toJson(request: ReaderHighlightUpdateRequest): Json {
    const { selectionStartOffset: start, selectionEndOffset: end } = request
    const hasRange = start !== undefined && end !== undefined
    return withoutNulls({
      note_body: request.noteBody,
      color_key: request.colorKey,
      ...(hasRange && { selection_start_offset: start, selection_end_offset: end }),
      paragraph_content_hash: request.paragraphContentHash,
      projection_id: request.projectionId,
      source_version: request.sourceVersion,
      anchor_status: request.anchorStatus,
    })
  },
}
