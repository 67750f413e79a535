import { at, counted, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelBookReviewsPageText extends texts('pages.bookReviews', {
  writeReview: plain,
  empty: plain,
  reply: plain,
  likeSemanticLabel: counted('count'),
  sortMostHelpful: at('sort.mostHelpful'),
  sortLatest: at('sort.latest'),
  starFilterAll: at('starFilter.all'),
  starFilterByStar: at('starFilter.byStar', format('star')),
}) {}
