import { decimal } from '../../decimal'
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
}) {
  megabytes(bytes: number): string {
    return decimal(this.catalog.localeTag, bytes / 1024 ** 2)
  }

  /** How far a download has come, in bytes; its whole size may be unknown. */
  downloadLine(received: number, total: number | null): string {
    if (total === null) return this.received({ received: this.megabytes(received) })
    const percent = Math.floor((received * 100) / total)
    return this.progress({ percent, received: this.megabytes(received), total: this.megabytes(total) })
  }
}
