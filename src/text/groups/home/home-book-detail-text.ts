import { choice } from '../../choice'
import { compact } from '../../placeholders'
import { at, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** What the home feed and the page about a book both say of it. */
export class VarnelHomeBookDetailText extends texts('pages.home.bookDetail', {
  entry: plain,
  loadFailed: plain,
  retry: plain,
  coverSemanticLabel: format('title'),
  readingInfoTitle: plain,
  readAction: at('actions.read'),
  addToShelfAction: at('actions.addToShelf'),
  inShelfAction: at('actions.inShelf'),
  shareAction: at('actions.share'),
  readStatLabel: at('stats.read'),
  bookshelfStatLabel: at('stats.bookshelf'),
  commentStatLabel: at('stats.comment'),
  ratingTitle: plain,
  ratingCount: plural(compact('count')),
  reviewCount: plural(compact('count')),
  reviewStar: format('star'),
  reviewHelpful: format(compact('count')),
  reviewReply: format(compact('count')),
  viewAllReviews: plain,
  writeReview: plain,
  /** How far a serial has come; null for a state that we have no word for. */
  serializationStatus: choice(['serializing', 'completed', 'hiatus'], { otherwise: null }),
}) {}
