import { compact } from '../../placeholders'
import { format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelExploreDiscussionText extends texts('pages.explore.discussion', {
  frequentTitle: plain,
  frequentMeta: format('level', 'duration'),
  frequentLeaveTitle: plain,
  frequentLeaveMessage: plain,
  frequentLeaveConfirm: plain,
  frequentLeaveCancel: plain,
  frequentLeft: plain,
  frequentLeaveFailed: plain,
  discoverTitle: plain,
  shuffle: plain,
  more: plain,
  chattingTitle: plain,
  allTopics: plural('count'),
  topicReplies: plural(compact('count')),
  topicNoReplies: plain,
  viewAll: plain,
  empty: plain,
  loadFailed: plain,
  loadMoreFailed: plain,
  noMore: plain,
}) {}
