import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { startTestDevice } from '../../common/test-device'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { mostBytes, SelectionController } from './selection-controller'

const file = (name: string, size: number) => ({ name, size }) as File
beforeEach(() => startTestDevice(createLocalServer().fetch))

it.each([
  ['every file that fits, up to five', ['a.txt', 'b.PDF', 'c.md', 'd.doc', 'e.epub', 'f.txt'], 1, 5, /5/],
  ['no other kinds', ['a.exe', 'txt', 'b.txt'], 1, 2, /TXT/],
  ['the same one once', ['a.txt', 'a.txt'], 1, 1, null],
  ['as much as a mail carries', ['a.txt', 'b.txt', 'c.txt'], mostBytes / 2, 2, /20 MB/],
  ['no empty ones', ['a.txt'], 0, 0, /open/],
])('takes %s', (_, names, size, taken, told) => {
  const show = vi.spyOn(VarnelToast, 'show')
  show.mockClear()
  const controller = new SelectionController('a@b.example')
  controller.accept(names.map((name) => file(name, size)))
  expect(controller.files.value).toHaveLength(taken)
  if (told) expect(show).toHaveBeenLastCalledWith(expect.stringMatching(told))
  else expect(show).not.toHaveBeenCalled()
})
