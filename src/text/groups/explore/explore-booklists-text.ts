import { compact } from '../../placeholders'
import { counted, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelExploreBooklistsPageText extends texts('pages.exploreBooklists', {
  title: plain,
  back: plain,
  count: counted(compact('count')),
  countLoaded: counted(compact('count')),
  empty: plain,
  noMore: plain,
  loadFailed: plain,
  loadMoreFailed: plain,
  refreshFailed: plain,
  retry: plain,
}) {}
