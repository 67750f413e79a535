import { compact } from '../../placeholders'
import { at, counted, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelExploreTrendingText extends texts('pages.explore.trending', {
  overallTab: at('tabs.overall'),
  risingTab: at('tabs.rising'),
  worksTab: at('tabs.works'),
  heat: format(compact('count')),
  risingReplies: counted(compact('count')),
  discussing: counted(compact('count')),
  bannerDismiss: plain,
  empty: plain,
  loadFailed: plain,
}) {
  get tabs(): readonly string[] {
    return [this.overallTab, this.risingTab, this.worksTab]
  }
}
