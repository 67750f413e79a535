import { InvalidPublicImage } from '../../core/image-metadata/image-bytes'
import { stripImageMetadataOrThrow } from '../../core/image-metadata/strip-image-metadata'
import { BackendApiError } from '../../net/backend-api-error'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { textNow } from '../../text/use-text'

/** What of a chosen picture may be sent to where others see it. */
export function publicImageUploadBytes(bytes: Uint8Array, contentType: string): Uint8Array {
  try {
    return stripImageMetadataOrThrow(bytes, contentType)
  } catch (thrown) {
    if (!(thrown instanceof InvalidPublicImage)) throw thrown
    const message = textNow(VarnelPublishFlowPageText).imageRejected
    throw new BackendApiError({ httpStatus: 400, code: 'invalid_image', message })
  }
}
