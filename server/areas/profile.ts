import type { Context } from 'hono'
import type { Account } from '../accounts'
import { userOf } from '../answers/users'
import type { Area } from '../area'
import { anybody } from '../library/authors'
import { reviewStateOf } from '../moderation'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, textIn } from '../request'
import type { State } from '../state'

/** What only the profile tells of an account, in the words of the API. */
export interface Profile {
  readonly avatar_url: string | null
  readonly bio: string
  readonly interface_locale: string
  readonly content_locale: string
  readonly region_code: string
  readonly timezone: string
  readonly birth_date: string | null
  readonly gender: string
  /** What somebody looks at before others see it, or has turned down. */
  readonly pending_change_request: ChangeRequest | null
}

interface ChangeRequest {
  readonly status: 'pending_review' | 'rejected'
  readonly change_fields: readonly string[]
  readonly requested_display_name: string
  readonly requested_bio: string
  readonly requested_avatar_url: string | null
  readonly rejection_reason: string
}

export const profileOfNew = ({ userId, defaultLocale }: Account): Profile => ({
  avatar_url: null,
  bio: anybody(userId)?.about ?? '',
  interface_locale: defaultLocale,
  content_locale: defaultLocale,
  region_code: '',
  timezone: '',
  birth_date: null,
  gender: '',
  pending_change_request: null,
})

const editable = ['interface_locale', 'content_locale', 'region_code', 'timezone', 'birth_date', 'gender']

export const profileArea: Area = (app, state) => {
  /** Pictures that readers have given of themselves, by id. */
  const avatars = new Map<string, Uint8Array<ArrayBuffer>>()

  const answer = (c: Context, account: Account) => ({
    user_id: account.userId,
    account_name: account.accountName,
    email: account.email,
    display_name: account.displayName,
    default_locale: account.defaultLocale,
    ...state.profiles.of(account),
    // As others see them.
    avatar_url: userOf(c, state, account.userId)?.avatar_url ?? null,
  })

  app.get('/api/v1/auth/profile', (c) => c.json(answer(c, requiredAccount(c, state))))

  app.patch('/api/v1/auth/profile', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const changes = Object.entries(body).filter(([field]) => editable.includes(field))
    if (changes.some(([, value]) => typeof value !== 'string')) throw new Refusal(400, 'invalid_value')
    state.profiles.set(account, { ...state.profiles.of(account), ...Object.fromEntries(changes) })
    return c.json(answer(c, changeReviewed(state, account, body)))
  })

  app.put('/api/v1/auth/profile/avatar/content', async (c) => {
    const account = requiredAccount(c, state)
    const picture = new Uint8Array(await c.req.arrayBuffer())
    if (c.req.header('content-type') !== 'image/jpeg' || picture[0] !== 0xff || picture[1] !== 0xd8) {
      throw new Refusal(400, 'invalid_value', { field: 'content' })
    }
    const id = crypto.randomUUID()
    avatars.set(id, picture)
    const avatar_url = `${new URL(c.req.url).origin}/media/avatars/${id}.jpg`
    state.profiles.set(account, { ...state.profiles.of(account), avatar_url, pending_change_request: null })
    return c.json({ asset_ref_id: id, public_url: avatar_url, change_request: null })
  })

  app.get('/media/avatars/:file', (c) => {
    const picture = avatars.get(c.req.param('file').replace('.jpg', ''))
    if (!picture) throw new Refusal(404, 'not_found')
    return c.body(picture, 200, { 'content-type': 'image/jpeg' })
  })

  app.get('/api/v1/reader/preferences', (c) => c.json({ theme_mode: state.themeModes.of(requiredAccount(c, state)) }))

  app.put('/api/v1/reader/preferences', async (c) => {
    const account = requiredAccount(c, state)
    const themeMode = textIn(await bodyOf(c), 'theme_mode')
    if (!['light', 'dark', 'system'].includes(themeMode))
      throw new Refusal(400, 'invalid_value', { field: 'theme_mode' })
    return c.json({ theme_mode: state.themeModes.set(account, themeMode) })
  })
}

/** The name and the words about themselves are for others to read: they may have to wait. A new change replaces one that does. */
function changeReviewed(state: State, account: Account, body: Body): Account {
  const fields = ['display_name', 'bio'].filter((field) => typeof body[field] === 'string')
  if (fields.length === 0) return account
  const [name, bio] = [textIn(body, 'display_name').trim(), textIn(body, 'bio')]
  if (fields.includes('display_name') && name === '') throw new Refusal(400, 'invalid_value', { field: 'display_name' })
  const review = reviewStateOf(`${name} ${bio}`)
  const profile = state.profiles.of(account)
  if (review === 'published') {
    const pending_change_request = null
    state.profiles.set(account, { ...profile, ...(fields.includes('bio') && { bio }), pending_change_request })
    return state.accounts.change(account.userId, { displayName: name || account.displayName })
  }
  const isRejected = review === 'rejected'
  const pending_change_request: ChangeRequest = {
    status: isRejected ? 'rejected' : 'pending_review',
    change_fields: fields,
    requested_display_name: name,
    requested_bio: bio,
    requested_avatar_url: null,
    rejection_reason: isRejected ? 'This reads like an advertisement.' : '',
  }
  state.profiles.set(account, { ...profile, pending_change_request })
  return account
}
