import type { PageFiles } from '../navigation/route'

/**
 * The file of each page. The build notes here what all of them need, which is more than a start can wait for: fetched with
 * the first page that opens over the main one.
 */
export const pageFiles: Omit<PageFiles, '/' | '/splash' | '/home'> = {
  '/explore': () => import('../pages/explore/explore-page'),
  '/create-center': () => import('../pages/create-center/create-center-page'),
  '/shelf': () => import('../pages/shelf/shelf-page'),
  '/profile': () => import('../pages/profile/profile-page'),

  '/login': () => import('../pages/sign-in/auth-login-page'),
  '/login/password-recovery': () => import('../pages/sign-in/password-recovery-page'),
  '/onboarding': () => import('../pages/onboarding/onboarding-page'),
  '/safety': () => import('../pages/safety/safety-page'),

  '/reader': () => import('../reader/view/reader-page'),
  '/book-detail': () => import('../pages/book-detail/book-detail-page'),
  '/book-detail/reviews': () => import('../pages/book-detail/book-reviews-page'),

  '/shelf/personal-library/import': () => import('../pages/own-books/personal-library-import-page'),
  '/shelf/personal-library/book': () => import('../pages/own-books/personal-library-book-page'),
  '/shelf/personal-library/reader': () => import('../reader/view/own-books/personal-reader-page'),

  '/booklist-detail': () => import('../pages/booklist/booklist-detail-page'),
  '/discussion-detail': () => import('../pages/booklist/discussion-post-page'),
  '/shelf/collection-manage': () => import('../pages/shelf/collection-manage-page'),
  '/explore/ai-booklist-create': () => import('../pages/explore/ai-booklist-page'),
  '/explore/booklists': () => import('../pages/explore/public-booklists-page'),

  '/explore/work-list': () => import('../pages/explore/work-list-page'),
  '/explore/rankings': () => import('../pages/explore/rankings-page'),
  '/home/search': () => import('../pages/search/search-page'),

  '/user-home': () => import('../pages/users/user-home-page'),
  '/profile/follow-list': () => import('../pages/profile/follows/follow-list-page'),

  '/essay-detail': () => import('../pages/essays/essay-detail-page'),
  '/essay-detail/topic': () => import('../pages/essays/essay-topic-page'),
  '/create-center/essay-compose': () => import('../pages/essays/essay-compose-page'),
  '/profile/essay-favorites': () => import('../pages/profile/records/essay-favorites-page'),

  '/home/notification-center': () => import('../pages/notifications/notification-center-page'),
  '/home/notification-group': () => import('../pages/notifications/notification-group-page'),
  '/home/direct-message-requests': () => import('../pages/messages/direct-message-requests-page'),
  '/direct-message': () => import('../pages/messages/chat-page'),

  '/create-center/drafts': () => import('../pages/create-center/draft-box-page'),
  '/create-center/publish-flow': () => import('../pages/publish-flow/publish-flow-page'),
  '/create-center/update-serial': () => import('../pages/create-center/update-serial-page'),
  '/create-center/selection': () => import('../pages/create-center/selection-page'),
  '/create-center/creator-work-detail': () => import('../pages/create-center/work/work-page'),
  '/create-center/creator-work-stats': () => import('../pages/create-center/work-stats-page'),

  '/profile/spending': () => import('../pages/wallet/spending-page'),
  '/profile/spending/recharge': () => import('../pages/wallet/coin-recharge-page'),
  '/profile/creator-benefits': () => import('../pages/wallet/creator-benefits-page'),

  '/profile/notes-highlights': () => import('../pages/profile/marks/notes-highlights-page'),
  '/profile/reading-marks': () => import('../pages/profile/marks/reading-marks-page'),
  '/profile/reading-marks/book': () => import('../pages/profile/marks/reading-marks-book-page'),
  '/profile/recently-viewed': () => import('../pages/profile/records/recently-viewed-page'),
  '/profile/reading-week': () => import('../pages/profile/reading-week/reading-week-page'),
  '/profile/liked-content': () => import('../pages/profile/records/liked-content-page'),
  '/profile/my-ratings': () => import('../pages/profile/records/my-ratings-page'),

  '/profile/profile-edit': () => import('../pages/profile/edit/profile-edit-page'),
  '/profile/profile-edit/avatar-crop': () => import('../pages/profile/edit/avatar-crop-page'),
  '/profile/feedback': () => import('../pages/settings/feedback-page'),
  '/profile/settings': () => import('../pages/settings/settings-page'),
  '/profile/settings/language': () => import('../pages/settings/language-settings-page'),
  '/profile/settings/reading-preferences': () => import('../pages/settings/reading-preferences-page'),
  '/profile/settings/notifications': () => import('../pages/settings/notification-settings-page'),
  '/profile/settings/privacy': () => import('../pages/settings/privacy/privacy-settings-page'),
  '/profile/settings/account-security': () => import('../pages/settings/security/account-security-page'),
  '/profile/settings/account-security/bind-identity': () => import('../pages/settings/security/bind-identity-page'),
  '/profile/settings/account-security/change-password': () => import('../pages/settings/security/change-password-page'),
}
