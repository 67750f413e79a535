import { choice } from '../../choice'
import { at, format, group, plain } from '../../text-kinds'
import { texts } from '../../texts'
import { VarnelSearchWishText } from './search-wish-text'

export class VarnelSearchPageText extends texts('pages.homeSearch', {
  wish: group(VarnelSearchWishText),
  hint: plain,
  cancel: plain,
  clearInputSemanticLabel: plain,
  recentTitle: plain,
  recentClear: plain,
  hotTitle: plain,
  hotSubtitle: plain,
  hotBooklistBadge: plain,
  guessTitle: plain,
  guessBadgeNew: plain,
  guessBadgeHot: plain,
  resultTab: at('resultTabs', choice(['overview', 'books', 'collections', 'users'])),
  empty: format('query'),
  loadFailed: plain,
  retry: plain,
}) {}
