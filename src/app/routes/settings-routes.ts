import type { RoutesOf } from '../../navigation/route'

export const settingsRoutes: RoutesOf<
  | '/profile/profile-edit'
  | '/profile/profile-edit/avatar-crop'
  | '/profile/feedback'
  | '/profile/settings'
  | '/profile/settings/language'
  | '/profile/settings/reading-preferences'
  | '/profile/settings/notifications'
  | '/profile/settings/privacy'
  | '/profile/settings/account-security'
  | '/profile/settings/account-security/bind-identity'
  | '/profile/settings/account-security/change-password'
> = {
  '/profile/profile-edit': { load: () => import('../../pages/profile/edit/profile-edit-page') },
  '/profile/profile-edit/avatar-crop': {
    load: () => import('../../pages/profile/edit/avatar-crop-page'),
    // A picture has no address.
    address: () => null,
  },
  '/profile/feedback': { load: () => import('../../pages/settings/feedback-page') },
  '/profile/settings': { load: () => import('../../pages/settings/settings-page') },
  '/profile/settings/language': { load: () => import('../../pages/settings/language-settings-page'), guests: true },
  '/profile/settings/reading-preferences': { load: () => import('../../pages/settings/reading-preferences-page') },
  '/profile/settings/notifications': { load: () => import('../../pages/settings/notification-settings-page') },
  '/profile/settings/privacy': {
    load: () => import('../../pages/settings/privacy/privacy-settings-page'),
    guests: true,
  },
  '/profile/settings/account-security': { load: () => import('../../pages/settings/security/account-security-page') },
  '/profile/settings/account-security/bind-identity': {
    load: () => import('../../pages/settings/security/bind-identity-page'),
  },
  '/profile/settings/account-security/change-password': {
    load: () => import('../../pages/settings/security/change-password-page'),
  },
}
