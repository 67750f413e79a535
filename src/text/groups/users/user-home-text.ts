import { choice } from '../../choice'
import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** A person's public page, and one's own. */
export class VarnelUserHomePageText extends texts('pages.userHome', {
  title: plain,
  selfTitle: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  avatarSemanticLabel: format('name'),
  openSemanticLabel: format('name'),
  editProfile: plain,
  pendingNotice: plain,
  follow: plain,
  followed: plain,
  followSemanticLabel: format('name'),
  unfollowSemanticLabel: format('name'),
  tabLabel: at('tabs', choice(['works', 'booklists', 'essays', 'notes', 'reviews'])),
  statLabel: at('stats', choice(['finished', 'notes', 'booklists', 'following', 'followers'])),
  shelfTitle: at('shelf.title'),
  shelfViewAll: at('shelf.viewAll'),
  shelfEmpty: at('shelf.empty'),
  shelfLatest: at('shelf.latest', format('time', 'title')),
  worksEmpty: plain,
  selfWorksEmpty: plain,
  booklistsEmpty: plain,
  selfBooklistsEmpty: plain,
  essaysEmpty: plain,
  selfEssaysEmpty: plain,
  notesEmpty: plain,
  viewAllNotes: plain,
  reviewsEmpty: plain,
  reviewOfWork: format('title'),
  workSemanticLabel: format('title', 'language'),
}) {}
