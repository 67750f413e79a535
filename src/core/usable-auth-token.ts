/** A token without an expiry is usable for as long as the server takes it. */
export const isUsableAuthToken = (token: string | null, expiresAt: Date | null): boolean =>
  token !== null && token !== '' && (expiresAt === null || expiresAt.getTime() > Date.now())

/** Whether less than a minute is left: too little to start anything with. */
export const isNearlyOver = (expiresAt: Date | null): boolean =>
  expiresAt !== null && expiresAt.getTime() - Date.now() < 60_000
