/**
 * The parts of a configured server address as it was written. `URL` rewrites hosts ("0x7f.1" becomes 127.0.0.1), so
 * that rules applied to its result would judge another text than the one in the build's settings.
 */
export interface BaseAddress {
  readonly scheme: string
  readonly userInfo: string
  /** Lower case, an IPv6 address without its brackets; null when the address has no authority. */
  readonly host: string | null
  readonly port: string
  readonly path: string
  readonly query: string | null
  readonly fragment: string | null
}

const parts = /^([a-z][a-z0-9+.-]*):(?:\/\/([^/?#]*))?([^?#]*)(?:\?([^#]*))?(?:#(.*))?$/i
const authorityParts = /^(?:([^@]*)@)?(\[[0-9a-f:.]+(?:%[^\]]*)?\]|[^:[\]]*)(?::(\d*))?$/i

export const BaseAddress = {
  parse(text: string): BaseAddress | null {
    if (/[\s<>"\\^`{|}]/.test(text)) return null
    const [, scheme, authority, path = '', query = null, fragment = null] = parts.exec(text) ?? []
    if (scheme === undefined) return null
    const address = { scheme: scheme.toLowerCase(), path, query, fragment }
    if (authority === undefined) return { ...address, userInfo: '', host: null, port: '' }
    const [, userInfo = '', host, port = ''] = authorityParts.exec(authority) ?? []
    if (host === undefined || Number(port) > 65_535) return null
    return { ...address, userInfo, host: host.replace(/^\[|\]$/g, '').toLowerCase(), port }
  },

  /** Scheme, host and port as one text; the port only where it is not the scheme's own. */
  origin(text: string): string {
    const address = BaseAddress.parse(text)
    if (!address?.host) return text
    const host = address.host.includes(':') ? `[${address.host}]` : address.host
    const usual = { http: '80', https: '443' }[address.scheme]
    return `${address.scheme}://${host}${address.port && address.port !== usual ? `:${address.port}` : ''}`
  },
}
