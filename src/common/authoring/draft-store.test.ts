import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { signInTestReader, startTestDevice } from '../test-device'
import { emptyChapter, newDraft } from './draft'
import { DraftPictures } from './draft-pictures'
import { draftStore } from './draft-store'
import { OpenDraft } from './open-draft'

vi.mock('../../platform/app-lifecycle', () => ({ listenToLifecycle: () => () => {} }))
let storage: LocalStorageService
beforeEach(async () => {
  storage = await startTestDevice(createLocalServer().fetch)
  await signInTestReader(storage)
})

const digest = 'a'.repeat(64)

it('gives back what was begun, the newest first, whatever became of another one', () => {
  const store = find(draftStore)
  const serial = newDraft({
    id: 'serial:w',
    workId: 'w',
    updatedAt: new Date(2),
    chapters: [{ ...emptyChapter, body: '渡口' }, emptyChapter],
  })
  const begun = newDraft({
    id: 'draft-1',
    title: ' ',
    stepIndex: 2,
    updatedAt: new Date(3),
    illustrations: [digest],
    originalDigests: { [digest]: digest },
  })
  store.save(serial)
  store.save(begun, undefined, { title: '灯' })
  storage.setString(storage.accountKey('create_center.draft.damaged'), '{"draft":{"id":" "')
  expect(store.all.value).toEqual([begun, serial])
  expect([begun.hasTitle, serial.chapterCount]).toEqual([false, 1])
  store.save({ ...begun, title: '夜' })
  expect(store.release('draft-1')).toEqual({ title: '灯' })
  store.remove('draft-1')
  expect([store.find('draft-1'), store.release('draft-1'), store.all.value]).toEqual([null, {}, [serial]])
  storage.clearAuthToken()
  expect(store.all.value).toEqual([])
})

it('keeps a draft while it is typed, for whom it belongs to', () => {
  vi.useFakeTimers()
  const open = new OpenDraft('draft-2')
  const { userId } = storage
  open.changed(() => ({ draft: newDraft({ id: 'draft-2', body: '一' }), release: {} }))
  open.changed(() => ({ draft: newDraft({ id: 'draft-2', body: '一二' }), release: {} }))
  vi.advanceTimersByTime(500)
  expect(open.read()?.body).toBe('一二')
  open.changed(() => ({ draft: newDraft({ id: 'draft-2', body: '一二三' }), release: {} }))
  storage.clearAuthToken()
  open.close()
  expect([find(draftStore).find('draft-2'), find(draftStore).find('draft-2', userId!)?.body]).toEqual([null, '一二三'])
  vi.useRealTimers()
})

it('keeps the pictures that a draft still names', async () => {
  const pictures = new DraftPictures('serial:w')
  const bytes = new Uint8Array([1, 2])
  const [first, second] = [await pictures.keepHeader(bytes), await pictures.keepHeader(bytes)]
  await pictures.keepIllustration(digest, bytes)
  expect(await pictures.keepIllustration('../x', bytes)).toBeNull()
  await pictures.keepOnly([first!])
  const left = [first!, second!, `body-${digest}`].map(async (name) => (await pictures.read(name))?.size)
  expect(await Promise.all(left)).toEqual([2, undefined, undefined])
})
