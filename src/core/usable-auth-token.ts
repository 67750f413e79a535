/** A token without an expiry is usable for as long as the server takes it. */
export const isUsableAuthToken = (token: string | null, expiresAt: Date | null): boolean =>
  token !== null && token !== '' && (expiresAt === null || expiresAt.getTime() > Date.now())
