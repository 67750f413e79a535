import { choice } from '../../choice'
import { at, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelFollowListPageText extends texts('pages.profileFollowList', {
  kindTitle: at('titles', choice(['followers', 'following'])),
  back: plain,
  retry: plain,
  loadFailed: plain,
  loadMore: plain,
  loadMoreFailed: plain,
  count: plural('count'),
  searchHint: plain,
  clearSearch: plain,
  searchEmpty: plain,
  empty: choice(['followers', 'following']),
}) {}
