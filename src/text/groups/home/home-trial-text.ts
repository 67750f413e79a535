import { compact } from '../../placeholders'
import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** The cards that let a reader start on a book at once. */
export class VarnelHomeTrialText extends texts('pages.home.trial', {
  loadFailed: plain,
  retry: plain,
  worksEmpty: plain,
  textEmpty: plain,
  projecting: plain,
  progressSemanticLabel: format('page', 'total'),
  bookshelfAction: plain,
  bookshelfActionActive: plain,
  commentsAction: plain,
  shareAction: plain,
  actionWithCount: format('label', compact('count')),
  endTitle: plain,
  fullWorkFinishedTitle: plain,
  continueReading: plain,
  backToTrial: plain,
  moreActionsSemanticLabel: format('title'),
  dismissAction: plain,
  dismissedNotice: plain,
  dismissedCollectionNotice: plain,
  dismissFailed: plain,
  undo: plain,
}) {}
