import { sha256Hex } from '../../core/digest'
import { text } from '../../core/model'
import { find, service } from '../../core/registry'
import { baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { BackendApiError, invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { textNow } from '../../text/use-text'
import { publicImageUploadBytes } from '../uploads/public-image-upload'
import { AuthorCatalog } from './author-catalog'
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
    'rights_proof_not_ready',
  ])

  catalog = () => this.read('/api/v1/author/catalog/taxonomy', AuthorCatalog)

  /** Sends a document that shows somebody's rights in a work; returns the id by which requests name it. */
  uploadProof = async ({ name, contentType, bytes }: ProofFile): Promise<string> => {
    const data = contentType.startsWith('image/') ? publicImageUploadBytes(bytes, contentType) : bytes
    const checksum = sha256Hex(data)
    const id = await this.write('POST', '/api/v1/author/proof-attachments/prepare', text('attachment_ref_id'), {
      data: { file_name: name, content_type: contentType, size_bytes: data.length, checksum_sha256: checksum },
    })
    if (id === '') throw invalidResponse()
    const status = await this.write('PUT', apiPath`/api/v1/author/proof-attachments/${id}/content`, text('status'), {
      data,
      headers: { 'Content-Type': contentType, 'X-Varnel-Content-Sha256': checksum },
    })
    if (status === 'uploaded') return id
    throw new BackendApiError({ code: 'rights_proof_not_ready', message: textNow(VarnelErrorText).requestFailed })
  }
}

export const authorPublishApi = service('AuthorPublishApi', () => new AuthorPublishApi(find(httpUtil)))
