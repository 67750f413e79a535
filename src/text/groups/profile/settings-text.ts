import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelSettingsPageText extends texts('pages.profileSettings', {
  title: plain,
  back: plain,
  cancel: plain,
  partlyEnabled: plain,
  groupAccount: at('groups.account'),
  groupGeneral: at('groups.general'),
  groupOther: at('groups.other'),
  editProfileTitle: at('editProfile.title'),
  accountSecurityTitle: at('accountSecurity.title'),
  privacyTitle: at('privacy.title'),
  blockedUsersTitle: at('blockedUsers.title'),
  languageTitle: at('language.title'),
  ratingsTitle: at('ratings.title'),
  themeTitle: at('theme.title'),
  themeModeSystem: at('theme.modes.system'),
  themeModeLight: at('theme.modes.light'),
  themeModeDark: at('theme.modes.dark'),
  versionTitle: at('version.title'),
  backendRevision: at('version.backend', format('revision')),
  versionUpToDate: at('version.upToDate'),
  versionUnavailable: at('version.unavailable'),
  logoutTitle: at('logout.title'),
  loggingOut: at('logout.loading'),
  logoutConfirmTitle: at('logout.confirmTitle'),
  logoutConfirmMessage: at('logout.confirmMessage'),
}) {
  versionBackend(revision: string): string {
    return this.backendRevision({ revision: revision.slice(0, 8) })
  }
}
