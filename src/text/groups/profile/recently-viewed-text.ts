import { choice } from '../../choice'
import { at, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelRecentlyViewedPageText extends texts('pages.profileRecentlyViewed', {
  title: plain,
  back: plain,
  retry: plain,
  cancel: plain,
  loadFailed: plain,
  tab: at('tabs', choice(['works', 'collections', 'discussions'])),
  empty: choice(['works', 'collections', 'discussions']),
  worksCount: plural('count'),
  viewedAt: format('time'),
  discussionBoard: plain,
  discussionBoardOf: format('curator'),
  delete: plain,
  deleteFailed: plain,
  clear: plain,
  clearTitle: choice(['works', 'collections', 'discussions']),
  clearMessage: plain,
  cleared: plain,
  clearFailed: plain,
}) {}
