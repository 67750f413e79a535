import { localeRevision } from './i18n-service'

/** An error beside what it is about: the server's own words, or a text of ours that follows the language. */
export type VarnelInlineError = string | (() => string)

export const VarnelInlineError = {
  value(error: VarnelInlineError): string {
    if (typeof error === 'string') return error
    localeRevision()
    return error()
  },
}
