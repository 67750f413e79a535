/** The file of a newer version of the app. */
export interface AppPackage {
  readonly url: string
  /** Further places where the same file lies. */
  readonly mirrors: readonly string[]
  /** In bytes. */
  readonly size: number
  /** By which the phone knows that it has got the right one. */
  readonly sha256: string
}

/** Merging: all is there, and the phone puts it together with what it has. */
export type InstallProgress = 'merging' | { readonly received: number; readonly total: number | null }

/** The part of a phone that fetches and installs newer versions of the app. */
export interface AppInstaller {
  /** How much would be fetched, in bytes: less than the whole file where a patch will do. Null when it can't say. */
  downloadSize(app: AppPackage): Promise<number | null>
  /** Ends when the phone's own installer has taken over; false when it came to nothing. */
  install(app: AppPackage, onProgress: (progress: InstallProgress) => void): Promise<boolean>
}

/** Null in a browser, which keeps newer versions itself, and where a store brings them. */
export const appInstaller: AppInstaller | null = null
