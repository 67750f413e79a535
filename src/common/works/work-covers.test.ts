/*
 * Checks that coversOf answers from the loaded shelf first and sends detail requests only for what
 * is left, by reading the local server's log.
 */
import { expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { find } from '../../core/registry'
import { bookshelfSession } from '../shelf/bookshelf-session'
import { signInTestReader, startTestDevice } from '../test-device'
import { coversOf } from './work-covers'

vi.spyOn(console, 'warn').mockImplementation(() => {})

it('takes covers from the shelf, and asks the server only for the others', async () => {
  const server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
  await find(bookshelfSession).ensureLoaded()
  // It needs a cover, since works without one get no entry in the result.
  const onShelf = find(bookshelfSession).works.value.find(({ coverUrl }) => coverUrl)!
  const elsewhere = works().find(
    ({ id, access, name }) => access !== 'withdrawn' && name === 'a-fair-pound' && id !== onShelf.workId,
  )!
  // The empty id is dropped, the repeated one is asked for once, and the failure for the unknown
  // one merely leaves it out.
  const wanted = [onShelf.workId, '', elsewhere.id, elsewhere.id, 'unknown']
  expect([...(await coversOf(wanted, { fetchMissing: false })).keys()]).toEqual([onShelf.workId])
  expect([...(await coversOf(wanted)).keys()]).toEqual([onShelf.workId, elsewhere.id])
  // The log spans both calls, so this also shows that fetchMissing: false asked for no details.
  const details = server.log.filter(({ path }) => path.startsWith('/api/v1/reader/works/'))
  expect(details.map(({ path }) => path.split('/').at(-1)?.split('?')[0])).toEqual([elsewhere.id, 'unknown'])
})
