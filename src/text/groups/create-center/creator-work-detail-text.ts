import { splitChapterTitle } from '../../chapter-title'
import { choice } from '../../choice'
import { compact } from '../../placeholders'
import { at, counted, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** An author's view of one work: its facts, chapters, revisions and price. */
export class VarnelCreatorWorkDetailPageText extends texts('pages.createCenterCreatorWorkDetail', {
  title: plain,
  back: plain,
  retry: plain,
  cancel: plain,
  loadFailed: plain,
  headerMeta: format('status', 'title'),
  metaWithTime: at('workMeta', format('chapters', 'words', 'time')),
  metaWithoutTime: at('workMetaNoTime', format('chapters', 'words')),
  chapters: plural('count'),
  words: plural(compact('count')),
  viewWorkTitle: plain,
  viewWorkSubtitle: plain,
  addChapterTitle: plain,
  addChapterSubtitle: plain,
  addChapterTitleHint: plain,
  addChapterBodyHint: plain,
  addChapterFailed: plain,
  serialSave: plain,
  serialSaved: plain,
  infoTitle: plain,
  fieldTitle: plain,
  fieldTitleHint: plain,
  fieldSummary: plain,
  fieldSummaryHint: plain,
  fieldTags: plain,
  fieldLocale: plain,
  fieldLocaleUnset: plain,
  fieldSerialization: plain,
  counter: format('used', 'limit'),
  save: plain,
  saved: plain,
  saveFailed: plain,
  versionConflict: plain,
  confirmMerge: plain,
  statusTitle: plain,
  reviewHold: plain,
  rejectedGeneric: plain,
  republish: plain,
  resubmit: plain,
  serializationLabel: at('serialization', choice(['serializing', 'completed', 'hiatus'], { otherwise: null })),
  serializationFailed: plain,
  completeTitle: plain,
  completeDescription: plain,
  completeAction: plain,
  completeConfirmTitle: format('title'),
  completeConfirmMessage: plain,
  completeDone: plain,
  resumeTitle: plain,
  resumeDescription: plain,
  resumeAction: plain,
  resumeConfirmTitle: format('title'),
  resumeConfirmMessage: plain,
  resumeDone: plain,
  chaptersTitle: plain,
  chaptersEmpty: plain,
  metaWithStatus: at('chapterMeta', format('status', 'words')),
  chapterExpand: plural('count'),
  chapterCollapse: plural('count'),
  titledHeading: at('chapterHeading', format('no', 'title')),
  untitledHeading: at('chapterHeadingUntitled', format('no')),
  chapterUp: plain,
  chapterDown: plain,
  reorderFailed: plain,
  publishWaitPrevious: plain,
  batchHint: plain,
  chapterDelete: plain,
  chapterDeleteTitle: format('title'),
  chapterDeleteMessage: plain,
  chapterDeleteConfirm: plain,
  chapterDeleted: plain,
  chapterDeleteFailed: plain,
  bookImportAppend: plain,
  bookReimport: plain,
  bookReimportSelect: plain,
  bookAppendExpired: plain,
  resumeBookAppend: counted('count'),
  bookAppendAwaitReview: counted('count'),
  revisions: plain,
  revisionEmpty: plain,
  revisionCreate: plain,
  revisionTitle: plain,
  revisionBody: plain,
  revisionSave: plain,
  revisionSaveFirst: plain,
  revisionSubmit: plain,
  revisionWithdraw: plain,
  revisionReload: plain,
  revisionDraft: plain,
  revisionSubmitted: plain,
  revisionApproved: plain,
  revisionRejected: plain,
  revisionPublished: plain,
  revisionWithdrawn: plain,
  revisionSuperseded: plain,
  revisionUnknown: plain,
  coinPricingTitle: plain,
  coinPricingAction: plain,
  coinPricingDescription: plain,
  coinPricingCurrentChapter: counted('amount'),
  coinPricingCurrentWhole: counted('amount'),
  coinPricingSave: plain,
  coinPricingSaved: plain,
  coinPricingFailed: plain,
  coinPricingForbidden: plain,
  coinPricingInvalid: plain,
  coinPricingWholeNotAllowed: plain,
  coinPriceResumeTitle: plain,
  coinPriceResumeMessage: plain,
  archive: plain,
  archiveDescription: plain,
  deleteTitle: plain,
  deleteDescription: format('chapters'),
  deleteAction: plain,
  deleteConfirmPrompt: format('title'),
  deleteConfirmHint: plain,
  deleteConfirmAction: plain,
  deleteDone: plain,
  deleteFailed: plain,
}) {
  workMeta(chapters: string, words: string, time: string): string {
    return time ? this.metaWithTime({ chapters, words, time }) : this.metaWithoutTime({ chapters, words })
  }

  chapterMeta(status: string, words: string): string {
    return status ? this.metaWithStatus({ status, words }) : words
  }

  /** A title that begins with its own number tells it once. That of its volume is no number of the chapter. */
  chapterHeading(no: string, title: string): string {
    const { number, rest } = splitChapterTitle(title)
    const name = String(number) === no && !/^\s*第[^章回节]+[卷篇]/.test(title) ? rest : title
    return name ? this.titledHeading({ no, title: name }) : this.untitledHeading({ no })
  }

  /** What the work costs now, or what setting a price means. */
  coinPricingLine(chapterPrice: number | null, wholePrice: number | null): string {
    if (chapterPrice !== null) return this.coinPricingCurrentChapter({ amount: chapterPrice })
    return wholePrice === null ? this.coinPricingDescription : this.coinPricingCurrentWhole({ amount: wholePrice })
  }
}
