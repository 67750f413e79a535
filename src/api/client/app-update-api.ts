import { int, intOrNull, looseFlag, type ModelOf, model, text } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { HttpAuthMode } from '../../net/http-auth-mode'
import { httpUtil } from '../../net/http-util'

export const AppUpdateInfo = model(
  {
    isOffered: looseFlag('update_available'),
    /** Older versions no longer work with the server. */
    mandatory: looseFlag('mandatory'),
    versionName: text('version_name'),
    versionCode: int('version_code'),
    releaseNotes: text('release_notes'),
    fileSize: intOrNull('file_size_bytes'),
    /** The app's entry in a store, or a page to fetch it from. */
    url: text('url'),
    /** The true address is told to readers with an account only. */
    requiresDownloadLink: looseFlag('requires_download_link'),
  },
  { updateAvailable: ({ isOffered, url }) => isOffered && url !== '' },
)
export interface AppUpdateInfo extends ModelOf<typeof AppUpdateInfo> {}

const none = { authMode: HttpAuthMode.none }

/** Which version of the app the server would like to see, and which one the server itself is. */
export class AppUpdateApi extends ApiClient {
  check = (platform: string, distribution: string, versionCode: number) =>
    this.read('/api/v1/client/app-update', AppUpdateInfo, {
      ...none,
      queryParameters: { platform, distribution, version_code: versionCode },
    })

  downloadLink = (): Promise<string> =>
    this.write('POST', '/api/v1/client/app-update/download-link', text('download_url'))

  backendRevision = () => this.read('/api/v1/client/version', text('revision'), none)
}

export const appUpdateApi = service('AppUpdateApi', () => new AppUpdateApi(find(httpUtil)))
