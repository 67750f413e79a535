import { compact } from '../../placeholders'
import { counted, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelExploreWorkListPageText extends texts('pages.exploreWorkList', {
  title: plain,
  back: plain,
  count: counted(compact('count')),
  empty: plain,
  invalidArgs: plain,
  loadFailed: plain,
  loadMoreFailed: plain,
  refreshFailed: plain,
  retry: plain,
}) {}
