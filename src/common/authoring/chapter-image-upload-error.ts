import { InvalidPublicImage } from '../../core/image-metadata/image-bytes'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'

interface Case {
  readonly isHeader?: boolean
  readonly fallback: () => string
}

/** What to say where a picture of a chapter could not be sent; nothing where the session has ended, which is told elsewhere. */
export function chapterImageUploadError(failure: unknown, { isHeader, fallback }: Case): VarnelInlineError | null {
  if (failure instanceof InvalidPublicImage) return () => textNow(VarnelPublishFlowPageText).headerFormatUnsupported
  if (!(failure instanceof BackendApiError)) return fallback
  if (failure.isSessionExpired) return null
  if (failure.code === 'work_asset_rejected') {
    return () => textNow(VarnelPublishFlowPageText)[isHeader ? 'headerRejected' : 'imageRejected']
  }
  return backendMessageOr(failure, '') || fallback
}
