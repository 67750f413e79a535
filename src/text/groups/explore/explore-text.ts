import { choice } from '../../choice'
import { compact } from '../../placeholders'
import { at, counted, format, group, plain, plural } from '../../text-kinds'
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

/** What the banners say that the app brings along, for days on which the server has none. */
export class VarnelExploreBannerText extends texts('pages.explore.banners', {
  cta: plain,
  hot: plain,
  library: plain,
  pick: plain,
  rainSubtitle: plain,
  rainTitle: plain,
  readingSubtitle: plain,
  readingTitle: plain,
  storyTitle: plain,
  talkSubtitle: plain,
  talkTitle: plain,
  wall: plain,
}) {}

/** The Explore tab, with its three sections. */
export class VarnelExplorePageText extends texts('pages.explore', {
  discussion: group(VarnelExploreDiscussionText),
  trending: group(VarnelExploreTrendingText),
  findBooksTab: at('sectionTabs.findBooks'),
  discussionTab: at('sectionTabs.discussion'),
  trendingTab: at('sectionTabs.trending'),
  sectionComingSoon: plain,
  searchEntry: plain,
  aiBooklistEntry: plain,
  retry: plain,
  browseByType: plain,
  moreTypes: plain,
  typeCardEmptyHint: plain,
  typeCardTitle: at('typeCards', choice(['mystery', 'sciFi', 'fantasy', 'romance', 'literature', 'shortStories'])),
  recommendationCardTitle: at(
    'recommendationCards.*.title',
    choice(['ranking', 'recentUpdates', 'topRated', 'booklistLibrary']),
  ),
  dailyRecommendationTitle: at('dailyRecommendation.title'),
  ownedCollections: plain,
  popularBooklistsTitle: at('popularBooklists.title'),
  popularBooklistMeta: at('popularBooklists.itemMeta', plural('count', 'curator')),
  bookCount: at('languageWall.bookCount', plural('count')),
  categoryEditorPick: at('categoryShelves.editorPick'),
  categoryEditorNote: at('categoryShelves.editorNote'),
  categoryCuratorNote: at('categoryShelves.curatorNote'),
  aiOrigin: at('booklistOrigin.ai'),
  curatedOrigin: at('booklistOrigin.curated'),
}) {
  get sectionTabs(): readonly string[] {
    return [this.findBooksTab, this.discussionTab, this.trendingTab]
  }
  booklistOrigin(isAiMade: boolean): string {
    return isAiMade ? this.aiOrigin : this.curatedOrigin
  }
}
