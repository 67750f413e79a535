import { choice } from '../../choice'
import { at, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'
import { workStatuses } from './my-works-text'

/** The Create tab, and what its pages share: an author's works and drafts. */
export class VarnelCreateCenterPageText extends texts('pages.createCenter', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  refreshFailed: plain,
  publishTitle: plain,
  publishSubtitle: plain,
  publishUnavailableSubtitle: plain,
  publishBadge: plain,
  essayTitle: plain,
  essaySubtitle: plain,
  updateSerialTitle: plain,
  selectionTitle: plain,
  selectionSubtitle: plain,
  globalTitle: plain,
  globalSubtitle: plain,
  globalComingSoon: plain,
  comingSoon: plain,
  upcoming: plain,
  entrySemanticLabel: format('title', 'subtitle'),
  worksTitle: plain,
  worksCount: plural('count'),
  worksEmpty: plain,
  workSemanticLabel: format('title', 'status', 'meta'),
  chapters: plural('count'),
  fullMeta: at('workMeta', format('chapters', 'language', 'time')),
  metaWithoutLanguage: at('workMetaNoLanguage', format('chapters', 'time')),
  metaWithoutTime: at('workMetaNoTime', format('chapters', 'language')),
  /** Where a work or chapter stands; null when the server said nothing we know. */
  statusLabel: at('status', choice(workStatuses, { otherwise: null })),
  draftsEntry: plural('count'),
  draftsEmpty: plain,
  draftUntitled: plain,
  draftSemanticLabel: format('title', 'time'),
  draftDelete: plain,
  draftDeleteTitle: plain,
  draftDeleteMessage: plain,
  draftDeleteCancel: plain,
  draftDeleted: plain,
  draftElsewhere: plain,
  draftTakeOver: plain,
  /** What is written lasts as long as the page. */
  draftUnkept: plain,
}) {
  /** The line under a work; its language and the time of its last change may be unknown. */
  workMeta(chapters: string, language: string, time: string): string {
    if (language && time) return this.fullMeta({ chapters, language, time })
    if (language) return this.metaWithoutTime({ chapters, language })
    return time ? this.metaWithoutLanguage({ chapters, time }) : chapters
  }
}
