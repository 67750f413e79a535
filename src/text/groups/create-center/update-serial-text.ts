import { at, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** Choosing the serial that gets a new chapter. */
export class VarnelUpdateSerialPageText extends texts('pages.createCenterUpdateSerial', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  refreshFailed: plain,
  publishedCount: plural('count'),
  chapters: plural('count'),
  metaWithTime: at('workMeta', format('chapters', 'time')),
  metaWithoutTime: at('workMetaNoTime', format('chapters')),
}) {
  workMeta(chapters: string, time: string): string {
    return time ? this.metaWithTime({ chapters, time }) : this.metaWithoutTime({ chapters })
  }
}
