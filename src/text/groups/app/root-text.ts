import { plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Start-up, and what concerns the whole app. */
export class VarnelRootText extends texts('app', {
  title: plain,
  back: plain,
  betaNotice: plain,
  environmentInvalid: plain,
  environmentMismatch: plain,
  environmentRetry: plain,
  environmentUnavailable: plain,
  loadMore: plain,
  offlineSnapshot: plain,
  serviceUnavailable: plain,
}) {}
