import {
  jsonDateTime,
  jsonInt,
  jsonIntOrNull,
  jsonList,
  jsonMap,
  jsonString,
  jsonTrimmedOrNull,
  jsonWord,
} from '../../core/json'
import { ReaderAnnotationScope } from './annotation-scope'

/** Whether a highlight's words are still where they were marked. */
export const ReaderHighlightAnchorStatus = {
  active: 'active',
  relocated: 'relocated',
  orphaned: 'orphaned',
  pending: 'pending',
} as const
export type ReaderHighlightAnchorStatus = (typeof ReaderHighlightAnchorStatus)[keyof typeof ReaderHighlightAnchorStatus]

/** A passage that the reader marked, in a chapter of a work or in a unit of a book of their own. */
export interface ReaderHighlight {
  readonly highlightId: string
  readonly workId: string
  readonly chapterId: string
  readonly workTitle: string
  readonly chapterTitle: string
  readonly chapterNo: number
  readonly selectedText: string
  readonly noteBody: string
  readonly colorKey: string | null
  readonly sourceLocale: string | null
  readonly status: string
  readonly createdAt: Date | null
  readonly updatedAt: Date | null
  readonly deletedAt: Date | null
  readonly paragraphId: string
  readonly paragraphIndex: number
  readonly selectionStartOffset: number
  readonly selectionEndOffset: number
  /** The id the client chose when it created the highlight. */
  readonly clientId: string | null
  /** Shared by the highlights that one selection over several paragraphs made. */
  readonly groupId: string | null
  readonly textPrefix: string
  readonly textSuffix: string
  readonly paragraphContentHash: string | null
  /** The translation that the offsets refer to. */
  readonly projectionId: string | null
  readonly sourceVersion: number | null
  readonly retranslationVariantId: string | null
  readonly anchorStatus: ReaderHighlightAnchorStatus
  readonly available: boolean
  /** Empty for a highlight in a work. */
  readonly personalBookId: string
  readonly personalUnitId: string
}

export const ReaderHighlight = {
  fromJson(json: unknown): ReaderHighlight {
    const answer = jsonMap(json)
    // Answers to a change wrap the record and may repeat newer values outside it.
    const map = { ...jsonMap(answer, 'highlight'), ...answer }
    return {
      highlightId: jsonString(map, 'highlight_id'),
      workId: jsonString(map, 'work_id'),
      chapterId: jsonString(map, 'chapter_id'),
      workTitle: jsonString(map, 'work_title'),
      chapterTitle: jsonString(map, 'chapter_title'),
      chapterNo: jsonInt(map, 'chapter_no'),
      selectedText: jsonString(map, 'selected_text'),
      noteBody: jsonString(map, 'note_body'),
      colorKey: jsonTrimmedOrNull(map, 'color_key'),
      sourceLocale: jsonTrimmedOrNull(map, 'source_locale'),
      status: jsonString(map, 'status'),
      createdAt: jsonDateTime(map, 'created_at'),
      updatedAt: jsonDateTime(map, 'updated_at'),
      deletedAt: jsonDateTime(map, 'deleted_at'),
      paragraphId: jsonString(map, 'paragraph_id'),
      paragraphIndex: jsonInt(map, 'paragraph_index'),
      selectionStartOffset: jsonInt(map, 'selection_start_offset'),
      selectionEndOffset: jsonInt(map, 'selection_end_offset'),
      clientId: jsonTrimmedOrNull(map, 'client_id'),
      groupId: jsonTrimmedOrNull(map, 'group_id'),
      textPrefix: jsonString(map, 'text_prefix'),
      textSuffix: jsonString(map, 'text_suffix'),
      paragraphContentHash: jsonTrimmedOrNull(map, 'paragraph_content_hash'),
      projectionId: jsonTrimmedOrNull(map, 'projection_id'),
      sourceVersion: jsonIntOrNull(map, 'source_version'),
      retranslationVariantId: jsonTrimmedOrNull(map, 'retranslation_variant_id'),
      anchorStatus: jsonWord(map, 'anchor_status', ReaderHighlightAnchorStatus, ReaderHighlightAnchorStatus.active),
      available: map.available !== false,
      personalBookId: jsonString(map, 'personal_book_id'),
      personalUnitId: jsonString(map, 'personal_unit_id'),
    }
  },

  hasNote: (highlight: ReaderHighlight): boolean => highlight.noteBody.trim() !== '',
  hasSource: (highlight: ReaderHighlight): boolean => highlight.workTitle.trim() !== '',
  /** Created on this device and not yet confirmed by the server. */
  isLocal: (highlight: ReaderHighlight): boolean => highlight.highlightId.startsWith('local:'),
  isDeleted: (highlight: ReaderHighlight): boolean => highlight.status === 'deleted' || highlight.deletedAt !== null,
  isPersonal: (highlight: ReaderHighlight): boolean => highlight.personalBookId !== '',

  /** The text it lies in: a unit of a personal book, or a chapter. */
  containerId: (highlight: ReaderHighlight): string =>
    ReaderHighlight.isPersonal(highlight) ? highlight.personalUnitId : highlight.chapterId,

  /** What the store keeps together: a personal book's highlights, or a work's. */
  ownerKey: (highlight: ReaderHighlight): string =>
    ReaderHighlight.isPersonal(highlight)
      ? ReaderAnnotationScope.personalKey(highlight.personalBookId)
      : highlight.workId,
}

export interface ReaderHighlightListResponse {
  readonly total: number
  readonly noteCount: number | null
  /** None on the last page. */
  readonly nextCursor: string | null
  readonly items: readonly ReaderHighlight[]
  readonly fullResyncRequired: boolean
  /** Goes back to the server as it came, to ask for what changed since. */
  readonly serverTime: string | null
}

export const ReaderHighlightListResponse = {
  fromJson(json: unknown): ReaderHighlightListResponse {
    const map = jsonMap(json)
    return {
      total: jsonInt(map, 'total'),
      noteCount: jsonIntOrNull(map, 'note_count'),
      nextCursor: jsonTrimmedOrNull(map, 'next_cursor'),
      items: jsonList(map, 'items', ReaderHighlight.fromJson),
      fullResyncRequired: map.full_resync_required === true,
      serverTime: jsonTrimmedOrNull(map, 'server_time'),
    }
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
  toJson(request: ReaderHighlightUpdateRequest): Record<string, unknown> {
    const { selectionStartOffset: start, selectionEndOffset: end } = request
    const hasRange = start !== undefined && end !== undefined
    const entries = {
      note_body: request.noteBody,
      color_key: request.colorKey,
      selection_start_offset: hasRange ? start : undefined,
      selection_end_offset: hasRange ? end : undefined,
      paragraph_content_hash: request.paragraphContentHash,
      projection_id: request.projectionId,
      source_version: request.sourceVersion,
      anchor_status: request.anchorStatus,
    }
    return Object.fromEntries(Object.entries(entries).filter(([, value]) => value != null))
  },
}
