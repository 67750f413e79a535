import { compact } from '../../placeholders'
import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelExploreTrendingText extends texts('pages.explore.trending', {
  overallTab: at('tabs.overall'),
  risingTab: at('tabs.rising'),
  worksTab: at('tabs.works'),
  heat: format(compact('count')),
  risingReplies: format(compact('count')),
  discussing: format(compact('count')),
  bannerDismiss: plain,
  empty: plain,
  loadFailed: plain,
}) {
  get tabs(): readonly string[] {
    return [this.overallTab, this.risingTab, this.worksTab]
  }
}
