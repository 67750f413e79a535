import type { I18nLanguageApi } from '../../api/languages/i18n-language-api'
import { LanguageOption } from '../../api/languages/language-option'
import { asFailure } from '../../platform/failure'
import type { VarnelI18nService } from '../../text/i18n-service'

/** The language that a new account gives as its own: that of the interface, as the server names it. */
export class NativeLanguage {
  private search: Promise<string | null> | null = null

  constructor(
    private readonly languageApi: I18nLanguageApi,
    private readonly i18n: VarnelI18nService,
  ) {}

  /** Null when it could not be found out; the next call tries again. */
  async find(): Promise<string | null> {
    this.search ??= this.load()
    const found = await this.search
    if (found === null) this.search = null
    return found
  }

  private async load(): Promise<string | null> {
    const catalog = await this.languageApi
      .languages()
      .ask()
      .catch((thrown) => void asFailure(thrown))
    const own = catalog?.options.find(
      (option) => option.cultureSupported && LanguageOption.matches(option, this.i18n.localeTag.peek()),
    )
    return own ? LanguageOption.localeTag(own) : null
  }
}
