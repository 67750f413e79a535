import { type Json, jsonIntOrNull } from '../../core/json'
import { int, intOrNull, type ModelOf, model, text, textOrNull, word } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { BackendApiError, invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { textNow } from '../../text/use-text'
import { type ChapterBatch, chapterBatch, importList } from './author-import'
import { authorImportApi, type IsCurrent } from './author-import-api'
import { waitsForPrevious } from './author-work'

const revisionStatuses = [
  'draft',
  'pending',
  'approved',
  'rejected',
  'published',
  'withdrawn',
  'superseded',
  'unknown',
] as const

/** One wording of a chapter. Only the newest can be changed, and only before it is handed in. */
export const AuthorRevision = model({
  revisionId: text('revision_id'),
  status: word('status', revisionStatuses, 'unknown'),
  title: text('title'),
  body: text('body'),
  revisionNo: (map: Json): number | null => {
    const no = jsonIntOrNull(map, 'revision_no')
    return no !== null && no >= 0 ? no : null
  },
  maxBodyLength: int('max_body_length', 1_000_000),
  maxHanLength: intOrNull('max_han_length'),
  waitsForPrevious,
  headerAssetId: textOrNull('header_asset_id'),
})
export interface AuthorRevision extends ModelOf<typeof AuthorRevision> {}

export interface RevisionChanges {
  readonly title: string
  readonly body: string
  /** A new picture above the chapter; without one the old stays, unless it is taken away. */
  readonly headerAssetId: string | null
  readonly removesHeader: boolean
}

/** A chapter by its own id and that of its work. */
export interface ChapterPlace {
  readonly workId: string
  readonly chapterId: string
}

interface TypedChapter {
  readonly title: string
  readonly body: string
}

const mostQuestions = 30
/** Under this name typed chapters are brought in: nobody is offered them as a book of theirs. */
export const typedChaptersFile = 'chapter.md'

/** Changes chapters that readers have already, wording by wording. */
export class AuthorRevisionApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'asset_not_found',
    'asset_unavailable',
    'import_chapter_image_limit_exceeded',
    'author_chapter_image_not_reviewable',
    'chapter_revision_conflict',
    'review_already_active',
  ])

  list = (place: ChapterPlace) => this.readData(revisions(place), (data) => importList(data, AuthorRevision))

  get = (place: ChapterPlace, revisionId: string) => this.read(revision(place, revisionId), AuthorRevision)

  create = (place: ChapterPlace, { title, body }: TypedChapter, expectedRevisionNo: number) =>
    this.write('POST', revisions(place), AuthorRevision, {
      data: { title, body, expected_revision_no: expectedRevisionNo },
    })

  updateRevision = (place: ChapterPlace, revisionId: string, expectedRevisionNo: number, changes: RevisionChanges) =>
    this.write('PUT', revision(place, revisionId), AuthorRevision, {
      data: {
        expected_revision_no: expectedRevisionNo,
        title: changes.title,
        body: changes.body,
        header_asset_id: changes.headerAssetId ?? undefined,
        remove_header_image: changes.removesHeader || undefined,
      },
    })

  submit = (place: ChapterPlace, revisionId: string) =>
    this.write('POST', `${revision(place, revisionId)}/submit`, AuthorRevision)

  withdraw = (place: ChapterPlace, revisionId: string) =>
    this.write('POST', `${revision(place, revisionId)}/withdraw`, AuthorRevision)

  /**
   * Lays typed chapters ready, so that all of them can be appended at once. They are brought in as a file with as many
   * headings, whose chapters then get the real words: so nothing typed can be taken for a heading.
   */
  prepareChapters = async (
    workId: string,
    chapters: readonly TypedChapter[],
    isCurrent: IsCurrent,
  ): Promise<ChapterBatch> => {
    const imports = find(authorImportApi)
    const outline = chapters.map((_, index) => `# Chapter ${index + 1}\n\nDraft ${index + 1}`).join('\n\n')
    const isOneChapter = chapters.length === 1
    const bytes = new TextEncoder().encode(isOneChapter ? chapters[0]!.body : outline)
    let session = await imports.start({ name: typedChaptersFile, format: 'md', bytes, isOneChapter }, isCurrent, workId)
    for (let asked = 0; session.isUnderWay && asked < mostQuestions; asked++) {
      await new Promise((resolve) => setTimeout(resolve, 1000))
      session = await imports.session(session.sessionId).ask(isCurrent)
    }
    if (!session.isReady) {
      throw new BackendApiError({ code: 'import_not_ready', message: textNow(VarnelErrorText).requestFailed })
    }
    const { sessionId } = session
    const drafts = await imports.chapters(sessionId, isCurrent)
    if (drafts.length !== chapters.length) throw invalidResponse('invalid_response')
    const written = []
    for (const [index, { title, body }] of chapters.entries()) {
      const { chapterDraftId, revision } = drafts[index]!
      const draft = { chapterDraftId, revision, title, body }
      written.push({ chapterDraftId, revision: await imports.changeChapter(sessionId, draft, true, isCurrent) })
    }
    return chapterBatch(sessionId, written)
  }
}

const revisions = ({ workId, chapterId }: ChapterPlace) =>
  apiPath`/api/v1/author/works/${workId}/chapters/${chapterId}/revisions`

const revision = ({ workId, chapterId }: ChapterPlace, revisionId: string) =>
  apiPath`/api/v1/author/works/${workId}/chapters/${chapterId}/revisions/${revisionId}`

export const authorRevisionApi = service('AuthorRevisionApi', () => new AuthorRevisionApi(find(httpUtil)))
