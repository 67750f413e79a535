/*
 * Describes a highlight that is still to be made and gives it two forms: the JSON to send, and a
 * provisional highlight to show meanwhile. In both scope and toJson, an empty personalBookId means
 * that the highlight belongs to a work. Both forms build on the same clientId and color.
 */
import type { Json } from '../../core/json'
import { ReaderAnnotationScope } from './annotation-scope'
import type { ReaderHighlight } from './highlight'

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

/**
 * Shared by toJson and toLocalHighlight, so that the color shown at first is the one asked for.
 */
const firstColor = 'yellow'

/**
 * The provisional id depends on clientId alone: 'c1' gives 'local:c1' however often the request is
 * repeated. Titles and chapter number are blank or 0 because the request doesn't carry them.
 */
export const ReaderHighlightCreateRequest = {
  scope: ({ personalBookId, workId }: ReaderHighlightCreateRequest): ReaderAnnotationScope =>
    personalBookId === '' ? ReaderAnnotationScope.work(workId) : ReaderAnnotationScope.personalBook(personalBookId),

  toJson(request: ReaderHighlightCreateRequest): Json {
    // Only one owner's ids are sent; a personal book takes precedence even if workId is filled in.
    const owner =
      request.personalBookId === ''
        ? { work_id: request.workId, chapter_id: request.chapterId }
        : { personal_book_id: request.personalBookId, personal_unit_id: request.personalUnitId }
    // Entries that are null are left out of the JSON below. An empty prefix or suffix is made null
    // first to be left out as well, while a source version of 0 would still be sent.
    const optional = {
      source_locale: request.sourceLocale,
      group_id: request.groupId,
      text_prefix: request.textPrefix || null,
      text_suffix: request.textSuffix || null,
      paragraph_content_hash: request.paragraphContentHash,
      projection_id: request.projectionId,
      source_version: request.sourceVersion,
      retranslation_variant_id: request.retranslationVariantId,
    }
    return {
      client_id: request.clientId,
      ...owner,
      ...(request.paragraphId === '' ? {} : { paragraph_id: request.paragraphId }),
      paragraph_index: request.paragraphIndex,
      selection_start_offset: request.selectionStartOffset,
      selection_end_offset: request.selectionEndOffset,
      selected_text: request.selectedText,
      color_key: firstColor,
      ...Object.fromEntries(Object.entries(optional).filter(([, value]) => value !== null)),
    }
  },

  /** What is shown until the server has answered. */
  toLocalHighlight: (request: ReaderHighlightCreateRequest, now: Date): ReaderHighlight => ({
    ...request,
    highlightId: `local:${request.clientId}`,
    workTitle: '',
    chapterTitle: '',
    chapterNo: 0,
    noteBody: '',
    colorKey: firstColor,
    status: 'active',
    createdAt: now,
    updatedAt: now,
    deletedAt: null,
    anchorStatus: 'active',
    available: true,
  }),
}
