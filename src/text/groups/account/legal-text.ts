import { plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Policies, and signing in again for what must be safe. */
export class LegalText extends texts('legal', {
  agreement: plain,
  agreementRequired: plain,
  appleReauth: plain,
  googleReauth: plain,
  telegramReauthExpired: plain,
  cancel: plain,
  dataRequest: plain,
  logoutFailed: plain,
  privacy: plain,
  retry: plain,
  startSignedOut: plain,
  storageFailed: plain,
  storageForbidden: plain,
  storageFull: plain,
  storageTitle: plain,
  support: plain,
  terms: plain,
}) {}
