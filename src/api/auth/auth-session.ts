/*
 * Reads one session from the server's map: is_current counts only when it is literally true, so a
 * missing flag or the text "true" gives false, and isActive accepts no status but "active".
 */
import { type Json, jsonDateTime, jsonTrimmed } from '../../core/json'

/** A device on which the account is signed in. */
export interface AuthSession {
  readonly sessionId: string
  readonly status: string
  readonly isCurrent: boolean
  readonly createdAt: Date | null
  readonly lastSeenAt: Date | null
}

export const AuthSession = {
  fromJson: (json: Json): AuthSession => ({
    sessionId: jsonTrimmed(json, 'session_id'),
    status: jsonTrimmed(json, 'status'),
    isCurrent: json.is_current === true,
    createdAt: jsonDateTime(json, 'created_at'),
    lastSeenAt: jsonDateTime(json, 'last_seen_at'),
  }),

  isActive: ({ status }: AuthSession): boolean => status === 'active',
}
