import { signal } from '@preact/signals'
import { render } from 'preact'
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { find } from '../../core/registry'
import { commandBrowser } from '../../platform/test-browser'
import { i18nService } from '../../text/i18n-service'
import '../theme/theme'
import { VarnelInput, type VarnelInputProps } from './varnel-input'

const host = document.body.appendChild(document.createElement('div'))
const text = signal('')
const field = () => host.querySelector<HTMLInputElement | HTMLTextAreaElement>('input, textarea')!

beforeAll(() => find(i18nService).ensureInitialized('en'))
beforeEach(() => {
  text.value = ''
})
afterEach(() => {
  render(null, host)
  vi.restoreAllMocks()
})

async function show(props: Omit<VarnelInputProps, 'text'>) {
  render(<VarnelInput text={text} {...props} />, host)
  await userEvent.click(host.querySelector('label[class*=box]')!)
  expect(document.activeElement).toBe(field())
}

it('counts what readers see as one character, and says when there are too many', async () => {
  await show({ label: 'Name', maxLength: 2 })
  await commandBrowser('Input.insertText', { text: '😀😀' })
  await expect.poll(() => host.textContent).toBe('Name2/2')
  await userEvent.keyboard('x')
  await expect.poll(() => host.textContent).toBe('Name3/2This is too long. Shorten it a little.')
  await userEvent.keyboard('{Backspace}')
  await expect.poll(() => host.textContent).toBe('Name2/2')
})

it('lets an input method finish before it refuses what is too much', async () => {
  const onChanged = vi.fn()
  await show({ maxInputLength: 2, onChanged })
  await commandBrowser('Input.imeSetComposition', { text: 'deng ta', selectionStart: 7, selectionEnd: 7 })
  expect(field().value).toBe('deng ta')
  await commandBrowser('Input.insertText', { text: '灯塔雨' })
  await expect.poll(() => field().value).toBe('灯塔')
  expect([text.value, onChanged.mock.lastCall]).toEqual(['灯塔', ['灯塔']])
})

it('moves on with the action key, and starts lines only where there can be several', async () => {
  const onSubmitted = vi.fn()
  await show({ maxLines: 4, onSubmitted })
  await userEvent.keyboard('a{Enter}b')
  expect([text.value, onSubmitted.mock.calls]).toEqual(['a\nb', []])
  await show({ textInputAction: 'search', onSubmitted })
  // Safari's way to end the writing of an input method.
  field().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', keyCode: 229, bubbles: true }))
  expect(onSubmitted).not.toHaveBeenCalled()
  await userEvent.keyboard('{End}c{Enter}')
  expect([onSubmitted.mock.calls.length, document.activeElement]).toEqual([1, document.body])
})

it.each(['content', 'fixed'])('grows up to its most lines, where the browser sizes fields by %s', async (size) => {
  vi.spyOn(CSS, 'supports').mockReturnValue(size === 'content')
  await show({ minLines: 2, maxLines: 4 })
  field().style.setProperty('field-sizing', size)
  for (const [written, lines] of [
    ['', 2],
    ['1\n2\n', 3],
    ['1\n2\n3\n4\n5\n6', 4],
  ] as const) {
    text.value = written
    await expect.poll(() => field().offsetHeight / 18).toBe(lines)
  }
})

it('offers its own menu under a mouse, with what can be done, and leaves passwords to the browser', async () => {
  text.value = 'lamp'
  await show({})
  await userEvent.click(field(), { button: 'right' })
  const items = () => [...host.querySelectorAll('[role=menuitem]')].map((item) => item.textContent)
  expect(items()).toEqual(['Paste', 'Select all'])
  await userEvent.click(host.querySelector('[role=menuitem]:last-child')!)
  expect([field().selectionStart, field().selectionEnd, items()]).toEqual([0, 4, []])
  const onKeyDown = vi.fn((event: KeyboardEvent) => event.defaultPrevented)
  window.addEventListener('keydown', onKeyDown, { once: true })
  await userEvent.click(field(), { button: 'right' })
  await userEvent.keyboard('{Escape}')
  expect([items(), onKeyDown.mock.results[0]?.value]).toEqual([[], true])
  await show({ obscureText: true })
  await userEvent.click(field(), { button: 'right' })
  expect(items()).toEqual([])
})

it('draws a text that breaks its lines where the field would', async () => {
  await show({ maxLines: null, plain: true, drawn: (it) => it.split(/(?=#)/).map((part) => <b key={part}>{part}</b>) })
  text.value = `昨天下雨，#雨天 适合慢慢读。${'averyverylongwordwithoutend'.repeat(4)}  two   spaces #tea، شاي\n\nend`
  const drawn = host.querySelector<HTMLElement>('[class*=drawn]')!
  await expect.poll(() => Array.from(drawn.children, (it) => it.textContent).join('\n')).toBe(text.value)
  drawn.style.fontWeight = 'inherit'
  for (const part of drawn.querySelectorAll('b')) part.style.fontWeight = 'inherit'
  for (let width = 160; width < 400; width += 24) {
    host.style.width = `${width}px`
    expect([drawn.offsetWidth, drawn.offsetHeight]).toEqual([width, field().scrollHeight])
  }
  host.style.width = ''
})
