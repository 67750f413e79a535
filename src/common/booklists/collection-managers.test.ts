import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import type { CollectionManagerInvitation } from '../../api/collections/reader-collection-api'
import { testReader } from '../../api/test-account'
import { inNoTime, signInTestReader, startTestDevice } from '../test-device'
import { CollectionManagersController } from './collection-managers-sheet'

vi.spyOn(console, 'warn').mockImplementation(() => {})
let server: LocalServer
let controller: CollectionManagersController
let invitation: CollectionManagerInvitation

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  controller = new CollectionManagersController(null)
  await vi.waitFor(() => expect(controller.list.items.value).toHaveLength(1))
  invitation = controller.list.items.value[0]!
})

it('accepts an invitation, also when the answer to that is lost', async () => {
  server.next(`/api/v1/reader/collections/${invitation.collectionId}/manager-invitation`, { drop: 'answer' })
  await inNoTime(() => controller.answer(invitation))
  const booklist = server.state.booklists().find(({ id }) => id === invitation.collectionId)
  expect(booklist?.managers).toContain(testReader.userId)
  expect([controller.error.value, controller.list.items.value]).toEqual([null, []])
})

it('says that an invitation was taken back, and shows it no longer', async () => {
  server.state.setBooklists(server.state.booklists().map((it) => ({ ...it, invited: [] })))
  await controller.answer(invitation)
  expect([controller.error.value, controller.list.items.value]).toEqual([expect.any(String), []])
})
