import { choice } from '../../choice'
import { at, format, group, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Wishing for a book that search didn't find, or bringing it along. */
export class VarnelSearchWishText extends texts('pages.homeSearch.wish', {
  cardTitle: plain,
  cardBody: plain,
  cardAction: plain,
  sheetTitle: plain,
  titleLabel: plain,
  titleHint: plain,
  authorLabel: plain,
  authorHint: plain,
  noteLabel: plain,
  noteHint: plain,
  notice: plain,
  submit: plain,
  submitted: plain,
  submitFailed: plain,
  uploadAction: plain,
  uploadTitle: plain,
  uploadPublic: plain,
  uploadPublicHint: plain,
  uploadPersonal: plain,
  uploadPersonalHint: plain,
}) {}

export class VarnelSearchPageText extends texts('pages.homeSearch', {
  wish: group(VarnelSearchWishText),
  hint: plain,
  cancel: plain,
  clearInputSemanticLabel: plain,
  recentTitle: plain,
  recentClear: plain,
  hotTitle: plain,
  hotSubtitle: plain,
  hotBooklistBadge: plain,
  guessTitle: plain,
  guessBadgeNew: plain,
  guessBadgeHot: plain,
  resultTab: at('resultTabs', choice(['overview', 'books', 'collections', 'users'])),
  empty: format('query'),
  loadFailed: plain,
  retry: plain,
}) {}
