/*
 * Reads the platform's languages and writes the chosen one to the account. `loadLanguages` turns a
 * failure into null, so its promise can be started early and awaited later by `saveLanguage`,
 * which then writes nothing. The interface and the works are judged apart, and the app itself
 * changes only after the server has taken the choice.
 */
import { i18nLanguageApi, languageIn } from '../../api/languages/i18n-language-api'
import { userProfileApi } from '../../api/profile/user-profile-api'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { sendAgain } from '../../net/sent'
import { asFailure, ignoreFailure } from '../../platform/failure'
import { VarnelOnboardingPageText } from '../../text/groups/account/onboarding-text'
import { i18nService } from '../../text/i18n-service'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'

const logName = 'OnboardingController'

/** The languages that the platform knows; without them a choice can't be saved, and isn't. */
export async function loadLanguages() {
  try {
    return await find(i18nLanguageApi).languages().ask()
  } catch (thrown) {
    developerLog(logName, '读取语言目录失败，选语言后不写账号', asFailure(thrown))
    return null
  }
}

/** Gives the account the chosen language: for works, and for the interface where that speaks it. */
export async function saveLanguage(languages: ReturnType<typeof loadLanguages>, code: string): Promise<void> {
  const i18n = find(i18nService)
  const catalog = await languages
  const option = catalog && languageIn(catalog, code)
  if (!option) return
  const { localeTag, readingSupported } = option
  // The interface needs both the platform's support and words in this app. A language that can
  // only be read goes out as `contentLocale`, with `interfaceLocale` undefined.
  const isSpoken = option.uiSupported && i18n.hasUiCatalog(localeTag)
  if (!isSpoken && !readingSupported) return
  const locales = {
    interfaceLocale: isSpoken ? localeTag : undefined,
    contentLocale: readingSupported ? localeTag : undefined,
  }
  const sent = await sendAgain(() => find(userProfileApi).updateLocales(locales))
  if (sent.end !== 'done') {
    developerLog(logName, '保存阅读语言失败', sent.failure)
    const { saveFailed, saveUnsure } = textNow(VarnelOnboardingPageText)
    VarnelToast.show(sent.end === 'refused' ? saveFailed : saveUnsure)
    return
  }
  if (readingSupported) i18n.contentLocaleRevision.value++
  // The server's answer goes before the tag that was asked for, unless it is empty. A failure here
  // is swallowed because the account is already saved, and the caller loads the interests after
  // this promise.
  if (isSpoken) await i18n.useLocale(sent.answer.interfaceLocale || localeTag).catch(ignoreFailure)
}
