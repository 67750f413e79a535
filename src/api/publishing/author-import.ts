import { isJsonObject, type Json } from '../../core/json'
import { int, type ModelOf, model, text, unlessFalse } from '../../core/model'
import { invalidResponse } from '../../net/backend-api-error'

const isName = (value: unknown): value is string => typeof value === 'string' && value !== ''

const requiredName =
  (key: string) =>
  (map: Json): string => {
    const value = map[key]
    if (!isName(value)) throw invalidResponse('invalid_response')
    return value
  }

const requiredRevision = ({ revision }: Json): number => {
  if (!Number.isInteger(revision)) throw invalidResponse('invalid_response')
  return Number(revision)
}

function targetWork({ target_work_id: id = null }: Json): string | null {
  if (id !== null && !isName(id)) throw invalidResponse('invalid_response')
  return id
}

/** A book file on its way into a work: the server takes it apart into chapters. */
export const AuthorImportSession = model(
  {
    sessionId: requiredName('session_id'),
    status: requiredName('status'),
    format: text('format'),
    originalFileName: text('original_file_name'),
    suggestedTitle: text('suggested_title'),
    suggestedAuthor: text('suggested_author'),
    suggestedLanguage: text('suggested_language'),
    /** The work that gets the chapters; null for a new one. */
    targetWorkId: targetWork,
  },
  {
    isReady: ({ status }) => status === 'ready',
    isUnderWay: ({ status }) => ['created', 'uploaded', 'queued', 'parsing'].includes(status),
  },
)
export interface AuthorImportSession extends ModelOf<typeof AuthorImportSession> {}

export const AuthorImportChapter = model({
  chapterDraftId: requiredName('chapter_draft_id'),
  title: text('title'),
  included: unlessFalse('included'),
  /** Its length, as shown to the author. */
  displayCount: int('display_count'),
  /** Every change names the revision that it was made on. */
  revision: requiredRevision,
})
export interface AuthorImportChapter extends ModelOf<typeof AuthorImportChapter> {}

/** A chapter as it was chosen. */
export const ImportChapterReference = model({
  chapterDraftId: requiredName('chapter_draft_id'),
  revision: requiredRevision,
})

export const AuthorImportChapterBody = model({
  chapterDraftId: requiredName('chapter_draft_id'),
  title: text('title'),
  body: text('body'),
  revision: requiredRevision,
})
export interface AuthorImportChapterBody extends ModelOf<typeof AuthorImportChapterBody> {}

/** Imported chapters as they are appended to a work, all or none, in the words of the server. */
export interface ChapterBatch {
  readonly import_session_id: string
  readonly chapters: readonly { readonly chapter_draft_id: string; readonly expected_revision: number }[]
}

export const chapterBatch = (
  sessionId: string,
  chapters: readonly Pick<AuthorImportChapter, 'chapterDraftId' | 'revision'>[],
): ChapterBatch => ({
  import_session_id: sessionId,
  chapters: chapters.map(({ chapterDraftId, revision }) => ({
    chapter_draft_id: chapterDraftId,
    expected_revision: revision,
  })),
})

export const importList = <T>(items: unknown, read: (map: Json) => T): readonly T[] => {
  if (!Array.isArray(items)) throw invalidResponse('invalid_response')
  if (!items.every(isJsonObject)) throw invalidResponse()
  return items.map(read)
}
