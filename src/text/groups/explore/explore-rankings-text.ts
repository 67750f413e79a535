import { choice } from '../../choice'
import { compact } from '../../placeholders'
import { at, counted, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelExploreRankingsPageText extends texts('pages.exploreRankings', {
  title: plain,
  back: plain,
  boardLabel: at('board', choice(['popular', 'rating', 'newest'])),
  periodLabel: at('period', choice(['week', 'month'])),
  rank: format('rank'),
  metricReaders: plural('count'),
  metricRating: counted(compact('count'), 'score'),
  metricNew: format('time'),
  computedAt: format('time'),
  empty: plain,
  noMore: plain,
  loadFailed: plain,
  loadMoreFailed: plain,
  refreshFailed: plain,
  retry: plain,
}) {}
