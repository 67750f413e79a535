import type { Context } from 'hono'
import type { Account } from '../accounts'
import { userOf } from '../answers/users'
import type { Area } from '../area'
import { anybody } from '../library/authors'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, textIn } from '../request'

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
})

const editable = ['bio', 'interface_locale', 'content_locale', 'region_code', 'timezone', 'birth_date', 'gender']

export const profileArea: Area = (app, state) => {
  const answer = (c: Context, account: Account) => ({
    user_id: account.userId,
    account_name: account.accountName,
    email: account.email,
    display_name: account.displayName,
    default_locale: account.defaultLocale,
    ...state.profiles.of(account),
    // As others see them.
    avatar_url: userOf(c, state, account.userId)?.avatar_url ?? null,
    pending_change_request: null,
  })

  app.get('/api/v1/auth/profile', (c) => c.json(answer(c, requiredAccount(c, state))))

  app.patch('/api/v1/auth/profile', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const changes = Object.entries(body).filter(([field]) => editable.includes(field))
    if (changes.some(([, value]) => typeof value !== 'string')) throw new Refusal(400, 'invalid_value')
    state.profiles.set(account, { ...state.profiles.of(account), ...Object.fromEntries(changes) })
    const displayName = textIn(body, 'display_name').trim() || account.displayName
    return c.json(answer(c, state.accounts.change(account.userId, { displayName })))
  })

  app.put('/api/v1/auth/profile/avatar/content', async (c) => {
    const account = requiredAccount(c, state)
    const picture = new Uint8Array(await c.req.arrayBuffer())
    if (c.req.header('content-type') !== 'image/jpeg' || picture[0] !== 0xff || picture[1] !== 0xd8) {
      throw new Refusal(400, 'invalid_value', { field: 'content' })
    }
    const id = crypto.randomUUID()
    state.avatars.set(id, picture)
    const avatar_url = `${new URL(c.req.url).origin}/media/avatars/${id}.jpg`
    state.profiles.set(account, { ...state.profiles.of(account), avatar_url })
    return c.json({ asset_ref_id: id, public_url: avatar_url, change_request: null })
  })

  app.get('/media/avatars/:file', (c) => {
    const picture = state.avatars.get(c.req.param('file').replace('.jpg', ''))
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
