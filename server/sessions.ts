/** A device on which somebody is signed in. */
export interface Session {
  readonly id: string
  readonly userId: string
  readonly createdAt: Date
  lastSeenAt: Date
  isEnded: boolean
}

interface Grant {
  readonly session: Session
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

/** Who is signed in where, and the tokens that are good at the moment. A refresh token serves once. */
export class Sessions {
  private readonly sessions: Session[] = []
  private readonly access = new Map<string, Grant>()
  private readonly refresh = new Map<string, Grant>()

  /** Tokens for a new session, or for one that goes on. */
  open(userId: string, session = this.begin(userId)): TokenPair {
    const expiresAt = Date.now() + accessLifetime
    const refreshExpiresAt = Date.now() + refreshLifetime
    const [accessToken, refreshToken] = [crypto.randomUUID(), crypto.randomUUID()]
    this.access.set(accessToken, { session, expiresAt })
    this.refresh.set(refreshToken, { session, expiresAt: refreshExpiresAt })
    return {
      access_token: accessToken,
      expires_at: new Date(expiresAt).toISOString(),
      refresh_token: refreshToken,
      refresh_expires_at: new Date(refreshExpiresAt).toISOString(),
    }
  }

  /** The session behind a token that has not run out, even when it has ended. */
  ofToken(accessToken: string): Session | null {
    const session = valid(this.access.get(accessToken))
    if (session) session.lastSeenAt = new Date()
    return session
  }

  /** Uses a refresh token up and tells whose session it continues. */
  redeem(refreshToken: string): Session | null {
    const session = valid(this.refresh.get(refreshToken))
    this.refresh.delete(refreshToken)
    return session?.isEnded ? null : session
  }

  ofUser = (userId: string): readonly Session[] => this.sessions.filter((session) => session.userId === userId)

  /** Ends an account's sessions but for one, and tells how many. */
  endAll(userId: string, except: Session | null = null): number {
    const ended = this.ofUser(userId).filter((session) => !session.isEnded && session !== except)
    for (const session of ended) session.isEnded = true
    return ended.length
  }

  /** The server forgets the tokens it has given out for access, as after a change of its keys. */
  revokeAccess(): void {
    this.access.clear()
  }

  private begin(userId: string): Session {
    const now = new Date()
    const session = { id: crypto.randomUUID(), userId, createdAt: now, lastSeenAt: now, isEnded: false }
    this.sessions.push(session)
    return session
  }
}

const valid = (grant: Grant | undefined) => (grant && grant.expiresAt > Date.now() ? grant.session : null)
