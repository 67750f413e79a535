import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'
import { LanguageCatalog } from './language-catalog'

export class I18nLanguageApi extends ApiClient {
  languages = () => this.read('/api/v1/i18n/languages', LanguageCatalog.fromJson, { authMode: 'none' })
}

export const i18nLanguageApi = service('I18nLanguageApi', () => new I18nLanguageApi(find(httpUtil)))
