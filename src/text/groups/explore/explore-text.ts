import { choice } from '../../choice'
import { at, group, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'
import { VarnelExploreDiscussionText } from './explore-discussion-text'
import { VarnelExploreTrendingText } from './explore-trending-text'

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
