import { compact } from '../../placeholders'
import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelExploreBooklistsPageText extends texts('pages.exploreBooklists', {
  title: plain,
  back: plain,
  count: format(compact('count')),
  countLoaded: format(compact('count')),
  empty: plain,
  noMore: plain,
  loadFailed: plain,
  loadMoreFailed: plain,
  refreshFailed: plain,
  retry: plain,
}) {}
