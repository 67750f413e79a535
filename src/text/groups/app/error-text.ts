import { at, format } from '../../text-kinds'
import { texts } from '../../texts'

/** What went wrong between the app and the server, and in a text that is too long. */
export class VarnelErrorText extends texts('errors', {
  invalidResponse: at('api.invalidResponse'),
  missingCredential: at('auth.missingCredential'),
  contentTooLong: at('content.tooLong'),
  hanCounter: at('content.hanCounter', format('used', 'limit')),
  badCertificate: at('http.badCertificate'),
  connectionFailed: at('http.connectionFailed'),
  networkRequestFailed: at('http.networkRequestFailed'),
  requestCanceled: at('http.requestCanceled'),
  requestFailed: at('http.requestFailed'),
  serviceUpdating: at('http.serviceUpdating'),
  timeout: at('http.timeout'),
}) {}
