import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { beforeEach, expect, it, vi } from 'vitest'
import { requestAppleCredential } from './apple-sign-in'

let asked: Readonly<Record<string, string>>
const signIn = vi.fn()

/** The provider's script, which arrives as soon as it is asked for. */
beforeEach(() => {
  const element: { onload?: () => void } = {}
  vi.stubGlobal('document', {
    createElement: () => element,
    head: { append: () => element.onload?.() },
  })
  vi.stubGlobal('location', { href: 'https://varnel.example/' })
  const init = (options: typeof asked) => {
    asked = options
  }
  vi.stubGlobal('window', { AppleID: { auth: { init, signIn } } })
})

const tokenFor = (nonce?: string) => `header.${btoa(JSON.stringify({ nonce }))}.signature`

const vouch =
  (other: { state?: string; nonce?: string } = {}) =>
  async () => ({
    authorization: { id_token: tokenFor(other.nonce ?? asked.nonce), code: 'code', state: other.state ?? asked.state },
    user: { name: { firstName: 'Lin', lastName: 'Wan' } },
  })

it('answers with what the server needs to trust it', async () => {
  signIn.mockImplementationOnce(vouch())
  const credential = await requestAppleCredential()
  expect(credential).toMatchObject({
    identityToken: tokenFor(asked.nonce),
    authorizationCode: 'code',
    fullName: 'Lin Wan',
  })
  expect(bytesToHex(sha256(utf8ToBytes(credential!.nonce)))).toBe(asked.nonce)
})

it.each([{ state: 'made up' }, { nonce: 'of an earlier one' }])(
  'takes no answer to another request: %o',
  async (other) => {
    signIn.mockImplementationOnce(vouch(other))
    await expect(requestAppleCredential()).rejects.toThrow('another request')
  },
)

it('tells a change of mind from a failure', async () => {
  signIn.mockRejectedValueOnce({ error: 'popup_closed_by_user' })
  expect(await requestAppleCredential()).toBeNull()
  signIn.mockRejectedValueOnce({ error: 'invalid_client' })
  await expect(requestAppleCredential()).rejects.toThrow('invalid_client')
})
