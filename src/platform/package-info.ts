export interface PackageInfo {
  readonly packageName: string
  readonly version: string
  readonly buildNumber: string
  readonly platform: 'web' | 'android' | 'ios'
}

/** What this installation says of itself. A page in a browser carries what its build was given. */
export async function readPackageInfo(): Promise<PackageInfo> {
  return {
    packageName: import.meta.env.VITE_PACKAGE_NAME,
    version: import.meta.env.VITE_APP_VERSION,
    buildNumber: import.meta.env.VITE_BUILD_NUMBER,
    platform: 'web',
  }
}
