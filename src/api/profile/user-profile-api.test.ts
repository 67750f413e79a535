/*
 * Tests the profile and preferences clients against a local server made anew for each test. They
 * look at both ends: what the client returns, and what the server's log says was sent. The cache
 * test plants a stored answer instead and never asks the server.
 */
import { beforeAll, beforeEach, describe, expect, it } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { memoryResponseCache, testHttp } from '../../net/test-http'
import { provideTexts } from '../../text/provide-texts'
import { signedInHttp } from '../test-account'
import { ReaderPreferences, ReaderPreferencesApi, ReaderThemeMode } from './reader-preferences-api'
import { UserProfile } from './user-profile'
import { UserProfileApi } from './user-profile-api'

// With void the hook resolves to undefined; vitest would take a returned function for a clean-up
// to run later.
beforeAll(async () => void (await provideTexts()))

let server: LocalServer
beforeEach(() => {
  server = createLocalServer()
})

describe('the profile', () => {
  it('takes only what is given, and birthdays as the day they are', async () => {
    const api = new UserProfileApi(signedInHttp(server))
    expect(await api.updateLocales({ interfaceLocale: 'en' })).toMatchObject({
      interfaceLocale: 'en',
      contentLocale: 'zh-Hans',
    })
    // Months count from 0, so 2 is March. The empty bio is sent, as a way to clear it, but the
    // empty gender is left out of the body.
    const profile = await api.updateProfile({ birthDate: new Date(987, 2, 5), bio: '', gender: '' })
    expect(server.log.at(-1)?.body).toEqual({ birth_date: '987-03-05', bio: '' })
    expect(profile.bio).toBe('')
  })

  // A time after the day is ignored, and a day that does not exist gives null: 31 February must
  // not roll over into March, as the Date constructor would make it.
  it.each([
    ['1990-02-01', new Date(1990, 1, 1)],
    ['1990-02-01T00:00:00Z', new Date(1990, 1, 1)],
    ['1990-02-31', null],
    [null, null],
  ])('reads the birthday %j', (birth_date, expected) => {
    expect(UserProfile({ birth_date }).birthDate).toEqual(expected)
  })

  it('takes a picture that tells nothing but itself', async () => {
    const api = new UserProfileApi(signedInHttp(server))
    const scan = [0xff, 0xda, 0, 8, 1, 1, 0, 0, 63, 0, 1]
    const picture = [0xff, 0xc0, 0, 11, 8, 0, 1, 0, 1, 1, 1, 0x11, 0, ...scan, 0xff, 0xd9]
    const comment = [0xff, 0xfe, 0, 4, 1, 2]
    const { publicUrl, changeRequest } = await api.uploadAvatar(Uint8Array.of(0xff, 0xd8, ...comment, ...picture))
    const shown = await server.fetch(new Request(publicUrl!))
    // The bytes of comment were sent right after the first two and must be gone, with all others
    // unchanged and in order.
    expect([...new Uint8Array(await shown.arrayBuffer())]).toEqual([0xff, 0xd8, ...picture])
    expect([(await api.profile().ask()).avatarUrl, changeRequest]).toEqual([publicUrl, null])
    // Counted before the bad upload, to show that the picture is refused on the device: the error
    // has httpStatus 400, yet the log does not grow.
    const requests = server.log.length
    await expect(api.uploadAvatar(Uint8Array.of(1))).rejects.toMatchObject({ code: 'invalid_image', httpStatus: 400 })
    expect(server.log).toHaveLength(requests)
  })

  it('is shown from the cache, unless what is there cannot be read', () => {
    const cacheWith = (body: string) => {
      const responseCache = memoryResponseCache()
      // Has to equal the key that the client builds for the profile, or the first expectation
      // below finds nothing.
      responseCache.write(JSON.stringify(['', '', '/api/v1/auth/profile', [], '']), body)
      const api = new UserProfileApi(testHttp(server.fetch, { responseCache, tokenProvider: () => 'token' }))
      return api.profile().kept()
    }
    expect(cacheWith('{"gender":" Non_Binary"}')).toMatchObject({ value: { gender: 'non_binary' }, isFresh: true })
    // Valid JSON but no object: kept gives null instead of throwing.
    expect(cacheWith('[]')).toBeNull()
  })
})

it('keeps the theme with the account', async () => {
  await new ReaderPreferencesApi(signedInHttp(server)).updateThemeMode(ReaderThemeMode.dark)
  // A second client, so the theme comes from the server and not from anything the first one holds.
  expect(await new ReaderPreferencesApi(signedInHttp(server)).preferences().ask()).toEqual({ themeMode: 'dark' })
  expect([{ theme_mode: 'DARK ' }, {}].map((json) => ReaderPreferences(json).themeMode)).toEqual(['dark', 'system'])
})
