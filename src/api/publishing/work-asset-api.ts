import { ChapterIllustrations } from '../../core/chapter-illustrations'
import { sha256Hex } from '../../core/digest'
import { type ModelOf, model, text, textOrNull } from '../../core/model'
import { ApiClient } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { BackendApiError, invalidResponse } from '../../net/backend-api-error'
import { insistently } from '../../net/sent'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { textNow } from '../../text/use-text'
import { publicImageUploadBytes } from '../uploads/public-image-upload'

export type WorkAssetType = 'work_cover' | 'chapter_header' | 'chapter_body'

const AuthorWorkAsset = model({
  assetId: text('asset_id'),
  status: text('status'),
  /** By which the text of a chapter names a picture in it. */
  reference: textOrNull('reference'),
  publicUrl: textOrNull('public_url'),
})
export interface AuthorWorkAsset extends ModelOf<typeof AuthorWorkAsset> {}

/** For who sends pictures of works: announces each, sends it without what the camera wrote into it, and looks what became of it. */
export abstract class WorkAssetApi extends ApiClient {
  workAsset = (assetId: string) => this.read(apiPath`/api/v1/author/work-assets/${assetId}`, AuthorWorkAsset)

  uploadImageAsset = async (
    picture: Uint8Array,
    contentType: string,
    assetType: WorkAssetType,
  ): Promise<AuthorWorkAsset> => {
    const data = publicImageUploadBytes(picture, contentType)
    const announced = {
      asset_type: assetType,
      content_type: contentType,
      size_bytes: data.length,
      checksum_sha256: sha256Hex(data),
    }
    const id = await insistently(() =>
      this.write('POST', '/api/v1/author/work-assets/prepare', text('asset_id'), { data: announced }),
    )
    const headers = { 'Content-Type': contentType }
    const path = apiPath`/api/v1/author/work-assets/${id}/content`
    await insistently(() => this.write('PUT', path, null, { data, headers }))
    const asset = await this.workAsset(id).ask()
    if (asset.assetId === id && asset.status === 'rejected') {
      const message = textNow(VarnelPublishFlowPageText).imageRejected
      throw new BackendApiError({ code: 'work_asset_rejected', message })
    }
    const canBeShown = assetType !== 'chapter_body' || ChapterIllustrations.digestOf(asset.reference) !== null
    if (asset.assetId !== id || asset.status !== 'uploaded' || !canBeShown) {
      throw invalidResponse('work_asset_not_uploaded')
    }
    return asset
  }
}
