import { sha256Hex } from '../../core/digest'
import { isJsonObject, type Json } from '../../core/json'
import { text } from '../../core/model'
import { find, service } from '../../core/registry'
import { baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { BackendApiError, invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { insistently } from '../../net/sent'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { textNow } from '../../text/use-text'
import { publicImageUploadBytes } from '../uploads/public-image-upload'
import { AuthorCatalog } from './author-catalog'
import { importList } from './author-import'
import { AuthorPublishResult, PublicDomainDuplicate } from './author-publish'
import { AuthorWorkDetail } from './author-work'
import { WorkAssetApi } from './work-asset-api'

interface ProofFile {
  readonly name: string
  readonly contentType: string
  readonly bytes: Uint8Array
}

/** Brings works onto the platform. */
export class AuthorPublishApi extends WorkAssetApi {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'malformed_request_body',
    'category_count_out_of_range',
    'asset_not_found',
    'asset_unavailable',
    'work_asset_not_found',
    'author_chapter_image_not_reviewable',
    'rights_proof_not_ready',
  ])

  catalog = () => this.read('/api/v1/author/catalog/taxonomy', AuthorCatalog)

  /** Sends a document that shows somebody's rights in a work; returns the id by which requests name it. */
  uploadProof = async ({ name, contentType, bytes }: ProofFile): Promise<string> => {
    const data = contentType.startsWith('image/') ? publicImageUploadBytes(bytes, contentType) : bytes
    const checksum = sha256Hex(data)
    const announced = { file_name: name, content_type: contentType, size_bytes: data.length, checksum_sha256: checksum }
    const id = await insistently(() =>
      this.write('POST', '/api/v1/author/proof-attachments/prepare', text('attachment_ref_id'), { data: announced }),
    )
    if (id === '') throw invalidResponse()
    const headers = { 'Content-Type': contentType, 'X-Varnel-Content-Sha256': checksum }
    const path = apiPath`/api/v1/author/proof-attachments/${id}/content`
    const status = await insistently(() => this.write('PUT', path, text('status'), { data, headers }))
    if (status === 'uploaded') return id
    throw new BackendApiError({ code: 'rights_proof_not_ready', message: textNow(VarnelErrorText).requestFailed })
  }

  /** The author's works, by which a new one is found out whose answer got lost. */
  workIds = async (): Promise<readonly string[]> => {
    const works = await this.readList('/api/v1/author/works', text('work_id')).askServer()
    if (works.includes('')) throw invalidResponse()
    return works
  }

  /** Works in the public domain that the new one may be the same as. Only servers under test can be asked. */
  publicDomainDuplicates = (title: string, sourceLocale: string) => {
    const path = '/api/v1/author/public-domain/duplicates'
    this.http.requireContractProposal('GET', path)
    return this.read(path, ({ items }) => importList(items, PublicDomainDuplicate), {
      queryParameters: { title, source_locale: sourceLocale },
    })
  }

  /** `command` is the text of the request: the same again with its key publishes nothing twice. */
  publish = (command: string, idempotencyKey: string) =>
    this.write('POST', '/api/v1/author/publish', AuthorPublishResult, {
      data: JSON.parse(command),
      headers: { 'Idempotency-Key': idempotencyKey },
    })

  /** Fails when the new work isn't there for its author, or for readers. */
  verifyResult = async ({ workId, chapterId, publicationStatus, isPublished }: AuthorPublishResult): Promise<void> => {
    const { work } = await this.read(apiPath`/api/v1/author/works/${workId}`, AuthorWorkDetail).ask()
    if (work.workId !== workId || work.publicationStatus !== publicationStatus) throw notAsSaid()
    if (!isPublished) return
    const chapterIds = await this.read(apiPath`/api/v1/reader/works/${workId}`, idsOfChapters).ask()
    if (!chapterIds.includes(chapterId)) throw notAsSaid()
    const chapter = await this.read(apiPath`/api/v1/reader/chapters/${chapterId}`, (map) => map, {
      queryParameters: { mode: 'source' },
    }).ask()
    const { chapter_id, paragraphs } = chapter
    if (chapter_id !== chapterId || !Array.isArray(paragraphs) || paragraphs.length === 0) throw notAsSaid()
  }

  /** False when the author may not change the work now. One that has a summary keeps it. */
  syncSummary = async (workId: string, summary: string): Promise<boolean> => {
    const path = apiPath`/api/v1/author/works/${workId}`
    const { work } = await this.read(path, AuthorWorkDetail).ask()
    if (work.creatorSummary.trim() !== '') return true
    if (!work.allowedActions.includes('edit_metadata') || work.rowVersion === null) return false
    await this.write('PATCH', path, null, { data: { creator_summary: summary, expected_version: work.rowVersion } })
    return true
  }

  /** Whether the server still has a picture that was sent. */
  isReviewableAsset = async (assetId: string): Promise<boolean> => {
    try {
      const asset = await this.workAsset(assetId).ask()
      return asset.assetId === assetId && asset.status === 'uploaded'
    } catch (thrown) {
      if (isPictureGone(thrown)) return false
      throw thrown
    }
  }
}

const idsOfChapters = ({ chapters }: Json): readonly string[] =>
  (Array.isArray(chapters) ? chapters : []).filter(isJsonObject).map(text('chapter_id'))

/** The server refuses a picture that was sent before: it has to be sent anew. */
export function isPictureGone(failure: unknown): boolean {
  if (!(failure instanceof BackendApiError)) return false
  const { httpStatus, code } = failure
  if (httpStatus === 404) return code === 'asset_not_found' || code === 'work_asset_not_found'
  return httpStatus === 422 && code === 'author_chapter_image_not_reviewable'
}

/** The new work isn't there as the server had said. */
const notAsSaid = () => invalidResponse('publish_readback_mismatch')

export const authorPublishApi = service('AuthorPublishApi', () => new AuthorPublishApi(find(httpUtil)))
