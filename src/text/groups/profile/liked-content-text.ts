import { choice } from '../../choice'
import { at, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelLikedContentPageText extends texts('pages.profileLikedContent', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  essayFavorites: plain,
  tabLabel: at('tabs', choice(['chapterComment', 'paragraphComment', 'workReview', 'discussion'])),
  empty: choice(['chapterComment', 'paragraphComment', 'workReview', 'discussion']),
  searchHint: plain,
  clearSearch: plain,
  searchEmpty: plain,
}) {}
