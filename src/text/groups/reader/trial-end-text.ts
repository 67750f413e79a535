import { plain } from '../../text-kinds'
import { texts } from '../../texts'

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
