import { compact } from '../../placeholders'
import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelExploreWorkListPageText extends texts('pages.exploreWorkList', {
  title: plain,
  back: plain,
  count: format(compact('count')),
  empty: plain,
  invalidArgs: plain,
  loadFailed: plain,
  loadMoreFailed: plain,
  refreshFailed: plain,
  retry: plain,
}) {}
