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
}) {
  megabytes(bytes: number): string {
    return decimal(this.catalog.localeTag, bytes / 1024 ** 2)
  }
}
