/** Which credential a request carries. */
export const HttpAuthMode = {
  /** None is looked up, sent or refreshed. */
  none: 'none',
  /** A usable token when there is one; otherwise the request goes out anonymous. */
  optionalToken: 'optionalToken',
  /** Without a usable token nothing is sent. */
  requiredToken: 'requiredToken',
} as const
export type HttpAuthMode = (typeof HttpAuthMode)[keyof typeof HttpAuthMode]
