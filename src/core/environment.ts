import { BaseAddress } from './environment-address'
import { ReleaseConfigurationPolicy } from './environment-release-policy'

/** Which channel a build belongs to and which server it talks to. */
export interface AppEnvironment {
  readonly channel: string
  /** Scheme, host and port only. */
  readonly apiBaseUrl: string
}

const settings = {
  productionHost: import.meta.env.VITE_PRODUCTION_HOST,
  productionPackage: import.meta.env.VITE_PRODUCTION_PACKAGE,
  androidBetaPackage: import.meta.env.VITE_ANDROID_BETA_PACKAGE,
  appleBetaPackage: import.meta.env.VITE_APPLE_BETA_PACKAGE,
}

/** The environment this build was made for. */
export const buildEnvironment: AppEnvironment = {
  channel: 'beta',
  apiBaseUrl: import.meta.env.VITE_API_BASE_URL ?? '',
}

export const AppEnvironment = {
  /** The server's origin, without a trailing "/". */
  source: ({ apiBaseUrl }: AppEnvironment): string => BaseAddress.origin(apiBaseUrl),

  /** The package identifier that a build of this channel must carry. */
  packageId(platform: string, channel: string): string {
    if (platform === 'ios') return channel === 'testflight' ? settings.productionPackage : settings.appleBetaPackage
    return channel === 'playInternal' ? settings.productionPackage : settings.androidBetaPackage
  },

  /** The codes of everything wrong with the server address. */
  validate({ apiBaseUrl }: AppEnvironment): readonly string[] {
    const address = BaseAddress.parse(apiBaseUrl)
    const isOrigin =
      address !== null &&
      ['http', 'https'].includes(address.scheme) &&
      address.host !== null &&
      !address.userInfo &&
      address.query === null &&
      address.fragment === null &&
      ['', '/'].includes(address.path)
    if (!isOrigin) return ['app_source_invalid']
    return [
      ...(address.host === settings.productionHost ? ['app_source_mismatch'] : []),
      ...ReleaseConfigurationPolicy.validate(apiBaseUrl),
    ]
  },

  /** Refuses a misconfigured build before it does anything else. */
  validateBuild(environment: AppEnvironment, packageName: string, platform: string): void {
    const findings = [...AppEnvironment.validate(environment)]
    if (packageName !== AppEnvironment.packageId(platform, environment.channel)) findings.push('app_package_mismatch')
    if (findings.length > 0) throw new Error(findings.join(','))
  },
}

/** A test origin is one name below the domain where servers under test stand. */
export function isRollingTestEnvironment(origin: string, testDomain = import.meta.env.VITE_TEST_DOMAIN): boolean {
  const [, domain] = /^https:\/\/[a-z0-9][a-z0-9-]{0,30}\.(.+)$/.exec(origin) ?? []
  return domain !== undefined && domain === testDomain
}
