import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { SafetyTargetType } from '../../api/safety/safety-target'
import { testReader } from '../../api/test-account'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { AuthLoginRedirect } from '../route-arguments/auth-login-redirect'
import { blankPage, signInTestReader, startTestDevice } from '../test-device'
import { openSafetyCallback } from './open-safety'

const { work, essay } = SafetyTargetType
const id = '0f0e0d0c-1111-2222-3333-444455556666'
let storage: LocalStorageService

beforeEach(async () => {
  storage = await startTestDevice(createLocalServer().fetch, { '/safety': blankPage, '/login': blankPage })
})

it('offers a report of what the server knows, but not of one’s own words', async () => {
  await signInTestReader(storage)
  expect(openSafetyCallback(essay, id, { authorId: testReader.userId })).toBeUndefined()
  expect(openSafetyCallback(essay, 'draft-7', { authorId: 'user-2' })).toBeUndefined()
  openSafetyCallback(work, id, { authorId: testReader.userId })?.()
  expect(navigator.topPage.value).toMatchObject({ name: '/safety', args: { type: work, targetId: id } })
})

it('sends a guest to sign in, and from there to the report', async () => {
  openSafetyCallback(essay, id, { authorId: testReader.userId })?.()
  await vi.waitFor(() => expect(navigator.top.value?.kind).toBe('sheet'), { interval: 1 })
  navigator.pop(true)
  await vi.waitFor(() => expect(navigator.currentRoute).toBe('/login'), { interval: 1 })
  const redirect = navigator.topPage.value?.args as AuthLoginRedirect
  expect(redirect).toBeInstanceOf(AuthLoginRedirect)
  expect(redirect.destination).toMatchObject({ name: '/safety', args: { targetId: id } })
})
