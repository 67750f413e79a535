import { compact } from '../../placeholders'
import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelReaderChapterEndText extends texts('reader.chapterEnd', {
  authorNote: plain,
  authorSignature: plain,
  comments: plain,
  commentsEmpty: plain,
  commentsFailed: plain,
  lastChapter: plain,
  nextChapter: plain,
  viewAll: format(compact('count')),
  writeComment: plain,
}) {}

/** Where a free sample, or the whole book, ends. */
export class VarnelReaderTrialEndText extends texts('reader.trialEnd', {
  title: plain,
  fullWorkFinishedTitle: plain,
  guestSubtitle: plain,
  paidUpcomingSubtitle: plain,
  loginContinue: plain,
  addToShelf: plain,
  inShelf: plain,
  backToTrial: plain,
}) {}
