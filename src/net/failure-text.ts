/** What the road to the server may have to say to the reader. */
export type FailureTextKey =
  | 'errors.http.timeout'
  | 'errors.http.connectionFailed'
  | 'errors.http.requestFailed'
  | 'errors.http.serviceUpdating'
  | 'errors.auth.missingCredential'
  | 'errors.api.invalidResponse'
  | 'app.environmentUnavailable'
  | 'app.environmentMismatch'
  | 'app.environmentInvalid'

export const failureText = (key: FailureTextKey): string => key
