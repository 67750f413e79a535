import { plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelNotificationGroupPageText extends texts('pages.homeNotificationGroup', {
  back: plain,
  retry: plain,
  loadFailed: plain,
  empty: plain,
}) {}
