import { choice } from '../../choice'
import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Writing to us, also from a passage that reads wrong. */
export class VarnelFeedbackPageText extends texts('pages.profileFeedback', {
  title: plain,
  back: plain,
  categoryLabel: plain,
  categoryOption: at('categories', choice(['general', 'bug', 'content', 'translation', 'account', 'other'])),
  bodyLabel: plain,
  bodyHint: plain,
  emailLabel: plain,
  emailHint: plain,
  submit: plain,
  submitting: plain,
  submitted: plain,
  submitFailed: plain,
  reportsTitle: plain,
  reportsSubtitle: plain,
  workCorrection: at('correctionHeader', format('work', 'quote')),
  chapterCorrection: at('correctionHeaderWithChapter', format('work', 'chapter', 'quote')),
}) {
  /** Where the passage stands that a reader wants corrected; null when there is nothing to name. */
  correctionHeader(work: string, chapter: string, quote: string): string | null {
    const place = { work: work.trim(), chapter: chapter.trim(), quote: quote.trim() }
    if (!place.work || !place.quote) return null
    return place.chapter ? this.chapterCorrection(place) : this.workCorrection(place)
  }
}
