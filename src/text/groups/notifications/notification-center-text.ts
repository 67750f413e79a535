import { compact } from '../../placeholders'
import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelNotificationCenterPageText extends texts('pages.homeNotificationCenter', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  feedTitle: plain,
  filterAll: at('filter.all'),
  filterUpdate: at('filter.update'),
  filterInteraction: at('filter.interaction'),
  filterSystem: at('filter.system'),
  summaryReply: at('summary.reply'),
  summaryLike: at('summary.like'),
  summarySubscription: at('summary.subscription'),
  summaryUnitLabel: at('summary.unit'),
  summaryUnit: at('summary.count', format(compact('count'))),
  readSummary: at('summary.semanticLabel', format('name', 'detail')),
  unreadSummary: at('summary.unreadSemanticLabel', format('name', 'detail', 'count')),
  readAll: plain,
  readAllSemanticLabel: plain,
  unreadSemanticLabel: plain,
  empty: plain,
  emptyAll: plain,
}) {
  groupName(group: 'reply' | 'like' | 'subscription'): string {
    return { reply: this.summaryReply, like: this.summaryLike, subscription: this.summarySubscription }[group]
  }

  /** What a summary card says aloud. */
  summarySemanticLabel(name: string, count: number, unread: number): string {
    const detail = this.summaryUnit({ count })
    return unread >= 1 ? this.unreadSummary({ name, detail, count: unread }) : this.readSummary({ name, detail })
  }
}
