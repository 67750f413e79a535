import { signal } from '@preact/signals'
import { render } from 'preact'
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { ReaderHighlight } from '../../../api/reader/highlight'
import { find } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { NavigatorView } from '../../../navigation/navigator-view'
import type { Sent } from '../../../net/sent'
import { Failure } from '../../../platform/failure'
import { reduceMotion } from '../../../platform/test-browser'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { i18nService } from '../../../text/i18n-service'
import { textNow } from '../../../text/use-text'
import '../../../ui/theme/theme'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { findReaderHighlight } from './find-highlight'
import { ReaderHighlightSheet } from './highlight-sheet'
import type { ReaderHighlightSheetHost } from './highlight-sheet-host'

const host = document.body.appendChild(document.createElement('div'))
const stored = signal<readonly ReaderHighlight[]>([])
const record = (fields: object) =>
  ReaderHighlight({ highlight_id: 'h1', selected_text: 'The river', note_body: 'old', ...fields })

const refused: Sent<never> = { end: 'refused', failure: new Failure('refused') }
const done: Sent<null> = { end: 'done', answer: null }

const draft = signal('')
const updateNote = vi.fn<ReaderHighlightSheetHost['updateNote']>()
const updateColor = vi.fn<ReaderHighlightSheetHost['updateColor']>()
const remove = vi.fn<ReaderHighlightSheetHost['delete']>()
const sheetHost: ReaderHighlightSheetHost = {
  highlightById: (id) => findReaderHighlight(stored.value, id),
  groupText: ({ selectedText }) => selectedText,
  groupNote: ({ noteBody }) => noteBody,
  noteDraft: () => draft,
  updateNote,
  updateColor,
  delete: remove,
}

const part = <T extends HTMLElement>(key: string) => host.querySelector<T>(`[data-key="reader-highlight-${key}"]`)!
const note = () => part('note').querySelector('textarea')!
const isOpen = () => navigator.entries.value.length > 0
const text = () => textNow(VarnelReaderHighlightText)
const said = vi.spyOn(VarnelToast, 'show')

beforeAll(async () => {
  await find(i18nService).ensureInitialized('en')
  await reduceMotion('reduce')
})
afterAll(() => reduceMotion(''))

beforeEach(() => {
  vi.resetAllMocks()
  stored.value = [record({})]
  render(<NavigatorView navigator={navigator} failed={() => null} />, host)
})
afterEach(() => {
  for (const entry of navigator.entries.peek()) navigator.remove(entry)
  for (const entry of navigator.mounted.peek()) navigator.unmount(entry)
  render(null, host)
})

async function open(id = 'h1', options: Parameters<typeof ReaderHighlightSheet.show>[2] = {}) {
  const result = ReaderHighlightSheet.show(id, sheetHost, options)
  await expect.poll(() => host.querySelector('[role=dialog]')?.textContent).toBeTruthy()
  return { result }
}

it('goes on with the record that takes the place of one still being saved', async () => {
  stored.value = [record({ highlight_id: 'local:c1', client_id: 'c1' })]
  await open('local:c1', { focusNote: true })
  expect(document.activeElement).toBe(note())
  await userEvent.fill(note(), 'new')
  expect(part<HTMLButtonElement>('delete').disabled).toBe(true)
  stored.value = [record({ highlight_id: 'h7', client_id: 'c1' })]
  await expect.poll(() => part<HTMLButtonElement>('delete').disabled).toBe(false)
  expect(note().value).toBe('new')
  updateColor.mockResolvedValue(done)
  part('color-blue').click()
  expect(updateColor).toHaveBeenCalledWith(stored.value[0], 'blue')
  stored.value = []
  await expect.poll(() => draft.value).toBe('new')
  expect(note().value).toBe('new')
  draft.value = ''
  await expect.poll(() => host.querySelector('[role=dialog]')!.textContent).toBe(text().deleted)
})

it('keeps the typed note when it could not be saved, and closes once it was', async () => {
  await open()
  updateNote.mockResolvedValueOnce(refused).mockResolvedValue(done)
  await userEvent.fill(note(), 'new')
  part('save').click()
  await expect.poll(() => said.mock.calls).toEqual([[text().updateFailed]])
  expect([isOpen(), note().value]).toEqual([true, 'new'])
  part('save').click()
  await expect.poll(isOpen).toBe(false)
  expect(updateNote).toHaveBeenLastCalledWith(stored.value[0], 'new')
})

it('shows a highlight until the server has deleted it, and again when it has not', async () => {
  await open()
  const [highlight] = stored.value
  let answer: (sent: Sent<null>) => void = () => {}
  remove.mockImplementation(() => {
    stored.value = []
    return new Promise((resolve) => {
      answer = resolve
    })
  })
  part('delete').click()
  await expect.poll(() => part('delete').ariaBusy).toBe('true')
  expect(host.querySelector('blockquote')!.textContent).toBe('The river')
  stored.value = [highlight!]
  answer(refused)
  await expect.poll(() => part('delete').ariaBusy).not.toBe('true')
  expect(said).toHaveBeenLastCalledWith(text().deleteFailed)
  part('delete').click()
  answer(done)
  await expect.poll(isOpen).toBe(false)
  expect(said).toHaveBeenLastCalledWith(text().deleted)
})
