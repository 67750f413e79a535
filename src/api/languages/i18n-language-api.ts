import { find, service } from '../../core/registry'
import { ApiClient, asMap } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'
import { LanguageCatalog } from './language-catalog'

export class I18nLanguageApi extends ApiClient {
  languages(): Promise<LanguageCatalog> {
    return this.request(
      (http) => http.publicGet('/api/v1/i18n/languages'),
      (data) => LanguageCatalog.fromJson(asMap(data)),
    )
  }
}

export const i18nLanguageApi = service('I18nLanguageApi', () => new I18nLanguageApi(find(httpUtil)))
