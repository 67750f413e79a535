import type { ApplicationTab } from '../common/application-tab'
import type { PageTransition, Route } from '../navigation/route'
import splashRoute from './splash/splash-route'

type Load = Route['load']

const route = (name: string, load: Load = placeholder, transition: PageTransition = 'slide'): Route => ({
  name,
  transition,
  load,
})

/** The pages of the five tabs are routes as well. */
const tab = (name: string, of: ApplicationTab) =>
  route(name, () => import('./shell/tab-page').then(({ tabPages }) => tabPages[of].asRoute()))

/** What a route shows until its page is built. */
function placeholder() {
  return import('./placeholder/placeholder-route').then((file) => file.default)
}

/** Every screen of the app by the name it is opened with. A page comes in by naming its file here. */
export const routeTable: readonly Route[] = [
  route('/safety', () => import('../pages/safety/safety-route').then((file) => file.default)),
  route('/splash', async () => splashRoute, 'none'),
  route('/login', () => import('../pages/sign-in/auth-login-route').then((file) => file.default)),
  route('/login/password-recovery', () =>
    import('../pages/sign-in/password-recovery-route').then((file) => file.default),
  ),
  route('/onboarding', placeholder, 'none'),
  route('/', () => import('./shell/application-route').then((file) => file.default)),
  tab('/home', 'home'),
  tab('/explore', 'explore'),
  tab('/create-center', 'createCenter'),
  tab('/shelf', 'shelf'),
  route('/shelf/collection-manage'),
  route('/shelf/personal-library/import'),
  route('/shelf/personal-library/book'),
  route('/shelf/personal-library/reader'),
  tab('/profile', 'profile'),
  route('/reader'),
  route('/book-detail'),
  route('/book-detail/reviews'),
  route('/discussion-detail'),
  route('/booklist-detail'),
  route('/user-home'),
  route('/essay-detail'),
  route('/essay-detail/topic'),
  route('/home/search'),
  route('/home/notification-center'),
  route('/home/notification-group'),
  route('/home/direct-message-requests'),
  route('/direct-message'),
  route('/explore/ai-booklist-create'),
  route('/explore/work-list'),
  route('/explore/rankings'),
  route('/explore/booklists'),
  route('/create-center/drafts'),
  route('/create-center/publish-flow'),
  route('/create-center/update-serial'),
  route('/create-center/essay-compose'),
  route('/create-center/selection'),
  route('/create-center/creator-work-detail'),
  route('/create-center/creator-work-stats'),
  route('/profile/profile-edit'),
  route('/profile/profile-edit/avatar-crop'),
  route('/profile/notes-highlights'),
  route('/profile/reading-marks'),
  route('/profile/reading-marks/book'),
  route('/profile/recently-viewed'),
  route('/profile/spending'),
  route('/profile/spending/recharge'),
  route('/profile/creator-benefits'),
  route('/profile/feedback'),
  route('/profile/reading-week'),
  route('/profile/liked-content'),
  route('/profile/essay-favorites'),
  route('/profile/settings', () => import('../pages/settings/settings-route').then((file) => file.default)),
  route('/profile/settings/language', () =>
    import('../pages/settings/language-settings-route').then((file) => file.default),
  ),
  route('/profile/settings/reading-preferences'),
  route('/profile/settings/notifications'),
  route('/profile/settings/privacy'),
  route('/profile/settings/account-security'),
  route('/profile/settings/account-security/bind-identity'),
  route('/profile/settings/account-security/change-password'),
  route('/profile/my-ratings'),
  route('/profile/follow-list'),
]
