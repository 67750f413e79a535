import type { Context } from 'hono'
import { anybody } from '../library/authors'
import { mediaAddress } from '../library/media'
import type { State } from '../state'

export interface User {
  readonly user_id: string
  readonly display_name: string
  readonly avatar_url: string | null
  readonly bio: string
}

/** How anybody is shown to others, whether they have an account or only a name in the library. */
export function userOf(c: Context, { accounts, profiles }: State, userId: string): User | null {
  const account = accounts.byId(userId)
  const person = anybody(userId)
  if (!account && !person) return null
  const profile = account && profiles.of(account)
  const portrait = mediaAddress(new URL(c.req.url).origin, 'people', userId)
  return {
    user_id: userId,
    display_name: account?.displayName ?? person!.name,
    avatar_url: profile?.avatar_url ?? portrait,
    bio: profile?.bio ?? person?.about ?? '',
  }
}

/** The same in the fields of whatever they wrote. */
export function writerOf(c: Context, state: State, userId: string) {
  const user = userOf(c, state, userId)
  return {
    user_id: userId,
    user_display_name: user?.display_name ?? '',
    user_avatar_url: user?.avatar_url ?? null,
  }
}
