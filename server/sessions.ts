interface Grant {
  readonly userId: string
  readonly expiresAt: number
}

export interface TokenPair {
  readonly access_token: string
  readonly expires_at: string
  readonly refresh_token: string
  readonly refresh_expires_at: string
}

const accessLifetime = 15 * 60_000
const refreshLifetime = 30 * 24 * 3600_000

/** The tokens that are good at the moment. A refresh token serves once. */
export class Sessions {
  private readonly access = new Map<string, Grant>()
  private readonly refresh = new Map<string, Grant>()

  open(userId: string): TokenPair {
    const expiresAt = Date.now() + accessLifetime
    const refreshExpiresAt = Date.now() + refreshLifetime
    const [accessToken, refreshToken] = [crypto.randomUUID(), crypto.randomUUID()]
    this.access.set(accessToken, { userId, expiresAt })
    this.refresh.set(refreshToken, { userId, expiresAt: refreshExpiresAt })
    return {
      access_token: accessToken,
      expires_at: new Date(expiresAt).toISOString(),
      refresh_token: refreshToken,
      refresh_expires_at: new Date(refreshExpiresAt).toISOString(),
    }
  }

  userOf = (accessToken: string): string | null => valid(this.access.get(accessToken))

  /** Uses a refresh token up and tells whose it was. */
  redeem(refreshToken: string): string | null {
    const userId = valid(this.refresh.get(refreshToken))
    this.refresh.delete(refreshToken)
    return userId
  }

  /** The server forgets the tokens it has given out for access, as after a change of its keys. */
  revokeAccess(): void {
    this.access.clear()
  }

  revokeAll(): void {
    this.access.clear()
    this.refresh.clear()
  }
}

const valid = (grant: Grant | undefined) => (grant && grant.expiresAt > Date.now() ? grant.userId : null)
