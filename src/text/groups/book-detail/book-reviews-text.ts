import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelBookReviewsPageText extends texts('pages.bookReviews', {
  writeReview: plain,
  empty: plain,
  reply: plain,
  likeSemanticLabel: format('count'),
  sortMostHelpful: at('sort.mostHelpful'),
  sortLatest: at('sort.latest'),
  starFilterAll: at('starFilter.all'),
  starFilterByStar: at('starFilter.byStar', format('star')),
}) {}
