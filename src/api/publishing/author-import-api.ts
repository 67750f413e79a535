import { ChapterIllustrations } from '../../core/chapter-illustrations'
import { sha256Hex } from '../../core/digest'
import { InvalidPublicImage } from '../../core/image-metadata/image-bytes'
import { stripImageMetadataOrThrow } from '../../core/image-metadata/strip-image-metadata'
import { imageTypeOf } from '../../core/image-type'
import { type Json, jsonTrimmedOrNull } from '../../core/json'
import { int } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, asMap, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { BackendApiError, invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { insistently } from '../../net/sent'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { textNow } from '../../text/use-text'
import {
  AuthorImportChapter,
  AuthorImportChapterBody,
  AuthorImportSession,
  type ChapterBatch,
  importList,
} from './author-import'

/** Asked before each request and after each answer: as soon as it says no, a `HttpRequestSuperseded` ends what is under way. */
export type IsCurrent = () => boolean

interface ImportedFile {
  readonly name: string
  readonly format: string
  readonly bytes: Uint8Array<ArrayBuffer>
  /** Whether the server looks for chapters in it; otherwise the whole file is one. */
  readonly isOneChapter?: boolean
}

const sessions = '/api/v1/author/import-sessions'
const mostPages = 40
/** A long book has hundreds of chapters to leave out. */
const changedAtOnce = 12

/** Takes book files apart into chapters, for a new work or for one that grows. */
export class AuthorImportApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'author_work_review_active',
    'import_chapter_image_limit_exceeded',
    'import_chapter_image_missing',
  ])

  start = async (
    { name, format, bytes, isOneChapter = false }: ImportedFile,
    isCurrent: IsCurrent,
    targetWorkId?: string,
  ): Promise<AuthorImportSession> => {
    const call = { isCurrent, refreshGuardedAuth: true }
    const data = {
      source_mode: 'file',
      format,
      parse_mode: isOneChapter ? 'single_chapter' : 'detect_chapters',
      target_work_id: targetWorkId,
    }
    const { sessionId } = await insistently(() => this.write('POST', sessions, AuthorImportSession, { ...call, data }))
    const form = new FormData()
    form.append('file', new Blob([bytes]), name)
    const content = { ...call, data: form, queryParameters: { checksum_sha256: sha256Hex(bytes) } }
    const path = apiPath`/api/v1/author/import-sessions/${sessionId}`
    await insistently(() => this.write('PUT', `${path}/content`, null, content))
    return insistently(() => this.write('POST', `${path}/parse`, AuthorImportSession, call))
  }

  session = (sessionId: string) => this.read(apiPath`/api/v1/author/import-sessions/${sessionId}`, AuthorImportSession)

  /** What the author has imported for a work, and not yet appended to it. Only servers under test tell. */
  resumableSessions = (targetWorkId: string, isCurrent: IsCurrent): Promise<readonly AuthorImportSession[]> =>
    this.request(
      (http) =>
        http.proposalGet(sessions, sessions, {
          isCurrent,
          queryParameters: { target_work_id: targetWorkId },
          contractQueryParameter: 'target_work_id',
        }),
      (data) =>
        importList(asMap(data).items, (item) => item)
          .filter(({ target_work_id }) => target_work_id === targetWorkId)
          .map(AuthorImportSession),
      { isCurrent },
    )

  /** All of them, in the order of the book. */
  chapters = async (sessionId: string, isCurrent: IsCurrent): Promise<readonly AuthorImportChapter[]> => {
    const chapters: AuthorImportChapter[] = []
    let cursor: string | null = null
    const readPage = (after: string | null) =>
      this.read(apiPath`/api/v1/author/import-sessions/${sessionId}/chapters`, chapterPage, {
        queryParameters: { limit: 100, cursor: after },
      })
    for (let page = 0; page < mostPages; page++) {
      const { items, nextCursor } = await readPage(cursor).ask(isCurrent)
      chapters.push(...items)
      cursor = nextCursor
      if (cursor === null) break
    }
    return chapters
  }

  chapter = (sessionId: string, chapterDraftId: string) =>
    this.read(apiPath`/api/v1/author/import-sessions/${sessionId}/chapters/${chapterDraftId}`, AuthorImportChapterBody)

  /** Writes a chapter as it shall be published, or leaves it out; returns its new revision. */
  changeChapter = (
    sessionId: string,
    { chapterDraftId, title, body, revision }: AuthorImportChapterBody,
    included: boolean,
    isCurrent: IsCurrent,
  ): Promise<number> => {
    const path = apiPath`/api/v1/author/import-sessions/${sessionId}/chapters/${chapterDraftId}`
    const data = { title, body, included, expected_revision: revision }
    let isSecond = false
    return insistently(async () => {
      // A first try that has arrived makes the server refuse the next.
      const now = isSecond ? await this.chapter(sessionId, chapterDraftId).ask(isCurrent) : null
      isSecond = true
      if (now && now.revision !== revision && now.title === title && now.body === body) return now.revision
      return this.write('PUT', path, newRevision, { isCurrent, refreshGuardedAuth: true, data })
    })
  }

  /** Tells the server which chapters are wanted; returns these with their new revisions. */
  synchronizeSelection = async (
    sessionId: string,
    selected: ReadonlySet<string>,
    isCurrent: IsCurrent,
    requiredIncludedDraftId?: string,
  ): Promise<readonly AuthorImportChapter[]> => {
    const chapters = await this.chapters(sessionId, isCurrent)
    const ids = new Set(chapters.map(({ chapterDraftId }) => chapterDraftId))
    const isIncluded = (id: string) => chapters.some((chapter) => chapter.chapterDraftId === id && chapter.included)
    const isAllThere = [...selected].every((id) => ids.has(id))
    if (!isAllThere || (requiredIncludedDraftId && !isIncluded(requiredIncludedDraftId))) throw selectionChanged()
    const synchronized = async (chapter: AuthorImportChapter): Promise<AuthorImportChapter> => {
      const included = selected.has(chapter.chapterDraftId)
      if (included === chapter.included) return chapter
      const body = await this.body(sessionId, chapter, isCurrent)
      return { ...chapter, included, revision: await this.changeChapter(sessionId, body, included, isCurrent) }
    }
    const done: AuthorImportChapter[] = []
    for (let at = 0; at < chapters.length; at += changedAtOnce) {
      done.push(...(await Promise.all(chapters.slice(at, at + changedAtOnce).map(synchronized))))
    }
    return done.filter(({ included }) => included)
  }

  /** Makes sure that exactly these chapters will be published, as they were when they were chosen. */
  confirmSelection = async (
    sessionId: string,
    expected: readonly AuthorImportChapter[],
    isCurrent: IsCurrent,
  ): Promise<void> => {
    const included = (await this.chapters(sessionId, isCurrent)).filter((chapter) => chapter.included)
    const versions = (chapters: readonly AuthorImportChapter[]) =>
      JSON.stringify(chapters.map(({ chapterDraftId, revision }) => [chapterDraftId, revision]))
    if (versions(included) !== versions(expected)) throw selectionChanged()
  }

  /** Makes sure that the server has taken out of the book's pictures what cameras write into them. */
  verifyChapterImages = async (
    { sessionId, format }: AuthorImportSession,
    chapters: readonly AuthorImportChapter[],
    isCurrent: IsCurrent,
  ): Promise<void> => {
    if (format === 'txt' || format === 'md') return
    const checked = new Set<string>()
    for (const chapter of chapters) {
      const { body, chapterDraftId } = await this.body(sessionId, chapter, isCurrent)
      for (const digest of ChapterIllustrations.digestsIn(body)) {
        if (checked.has(digest)) continue
        checked.add(digest)
        await this.verifyIllustration(sessionId, chapterDraftId, digest, isCurrent)
      }
    }
  }

  /** All chapters of the batch or none; once, however often it is sent with its key. */
  appendBatch = (workId: string, batch: ChapterBatch, idempotencyKey: string) =>
    this.write('POST', apiPath`/api/v1/author/works/${workId}/chapter-batches`, null, {
      data: batch,
      headers: { 'Idempotency-Key': idempotencyKey },
    })

  private async body(sessionId: string, { chapterDraftId, revision }: AuthorImportChapter, isCurrent: IsCurrent) {
    const body = await this.chapter(sessionId, chapterDraftId).ask(isCurrent)
    if (body.revision !== revision) throw selectionChanged()
    return body
  }

  private async verifyIllustration(sessionId: string, chapterDraftId: string, digest: string, isCurrent: IsCurrent) {
    const bytes = await this.request(
      (http) =>
        http.getBytes(
          apiPath`/api/v1/author/import-sessions/${sessionId}/chapters/${chapterDraftId}/images/${digest}`,
          { isCurrent },
        ),
      (data) => data as Uint8Array,
      { isCurrent },
    )
    if (sha256Hex(bytes) === digest && isBare(bytes)) return
    const message = textNow(VarnelPublishFlowPageText).bookImageNotSanitized
    throw new BackendApiError({ httpStatus: 400, code: 'import_chapter_image_not_sanitized', message })
  }
}

/** Whether the picture carries nothing that would be taken out of it. */
function isBare(bytes: Uint8Array): boolean {
  try {
    const bare = stripImageMetadataOrThrow(bytes, imageTypeOf(bytes) ?? '')
    return bare.length === bytes.length && bare.every((byte, index) => byte === bytes[index])
  } catch (thrown) {
    if (thrown instanceof InvalidPublicImage) return false
    throw thrown
  }
}

const chapterPage = (map: Json) => ({
  items: importList(map.items, AuthorImportChapter),
  nextCursor: jsonTrimmedOrNull(map, 'next_cursor'),
})

function newRevision(map: Json): number {
  if (!Number.isInteger(map.revision)) throw invalidResponse('invalid_response')
  return int('revision')(map)
}

const selectionChanged = () =>
  new BackendApiError({
    code: 'import_chapter_selection_changed',
    message: textNow(VarnelPublishFlowPageText).bookSelectionChanged,
  })

export const authorImportApi = service('AuthorImportApi', () => new AuthorImportApi(find(httpUtil)))
