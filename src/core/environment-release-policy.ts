import { BaseAddress } from './environment-address'

/** What can be wrong with the server address of a build for users, as start-up reports it. */
export const ReleaseConfigurationIssue = {
  apiUrlInvalid: 'api_url_invalid',
  apiUrlHttpsRequired: 'api_url_https_required',
  apiUrlLocalHost: 'api_url_local_host',
  apiUrlPrivateAddress: 'api_url_private_address',
} as const
export type ReleaseConfigurationIssue = (typeof ReleaseConfigurationIssue)[keyof typeof ReleaseConfigurationIssue]

/** A build for users talks to a public host over HTTPS. */
export const ReleaseConfigurationPolicy = {
  validate(apiBaseUrl: string): readonly ReleaseConfigurationIssue[] {
    const address = BaseAddress.parse(apiBaseUrl.trim())
    if (!address?.host || address.userInfo || address.query !== null || address.fragment !== null) {
      return [ReleaseConfigurationIssue.apiUrlInvalid]
    }
    const issues: ReleaseConfigurationIssue[] = []
    if (address.scheme !== 'https') issues.push(ReleaseConfigurationIssue.apiUrlHttpsRequired)
    const hostIssue = issueOfHost(address.host)
    return hostIssue ? [...issues, hostIssue] : issues
  },
}

function issueOfHost(host: string): ReleaseConfigurationIssue | null {
  const ipv4 = parseIpv4(host)
  if (ipv4) return isPrivateIpv4(ipv4) ? ReleaseConfigurationIssue.apiUrlPrivateAddress : null
  if (host.includes(':')) return isNonPublicIpv6(host) ? ReleaseConfigurationIssue.apiUrlPrivateAddress : null
  const isLocal = host === 'localhost' || host.endsWith('.local') || !host.includes('.')
  return isLocal ? ReleaseConfigurationIssue.apiUrlLocalHost : null
}

function parseIpv4(host: string): readonly number[] | null {
  const parts = host.split('.')
  const isIpv4 = parts.length === 4 && parts.every((part) => /^\d{1,3}$/.test(part) && Number(part) <= 255)
  return isIpv4 ? parts.map(Number) : null
}

function isPrivateIpv4([first, second]: readonly number[]): boolean {
  return (
    [0, 10, 127].includes(first!) ||
    (first === 169 && second === 254) ||
    (first === 172 && second! >= 16 && second! <= 31) ||
    (first === 192 && second === 168)
  )
}

function isNonPublicIpv6(host: string): boolean {
  const address = host.replace(/%.*/, '')
  if (['::', '::1', '0:0:0:0:0:0:0:1'].includes(address)) return true
  const first = Number.parseInt(address.split(':')[0]!, 16)
  const isUniqueLocal = first >= 0xfc00 && first <= 0xfdff
  const isLinkLocal = first >= 0xfe80 && first <= 0xfebf
  const embedded = parseIpv4(address.split(':').at(-1)!)
  return isUniqueLocal || isLinkLocal || (embedded !== null && isPrivateIpv4(embedded))
}
