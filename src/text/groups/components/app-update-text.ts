import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelAppUpdateText extends texts('components.appUpdate', {
  title: plain,
  mandatoryTitle: plain,
  version: format('version'),
  size: format('size'),
  download: plain,
  store: plain,
  later: plain,
  preparing: plain,
  received: format('received'),
  progress: format('percent', 'received', 'total'),
  merging: plain,
  failed: plain,
}) {}
