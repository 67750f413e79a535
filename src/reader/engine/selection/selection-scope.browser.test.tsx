/*
 * Mounts one page of really laid-out text in a shared host and selects on it with played touches,
 * keys and a native mouse range, then reads the outcome from one shared ReaderSelection and from
 * the menu's entries in the DOM. Coordinates come from the same line boxes that the layout
 * reports, so gestures land on words whatever the font. Since the menu and a new layout follow the
 * selection later, the tests poll for them. Each test leaves the host empty, and unmounting is
 * what clears the selection for the next one.
 */
import { render } from 'preact'
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { find } from '../../../core/registry'
import { playTouch, type TouchPoint } from '../../../platform/play-touch'
import { reduceMotion } from '../../../platform/test-browser'
import { i18nService } from '../../../text/i18n-service'
import '../../../ui/theme/theme'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { browserTextLayout } from '../layout/browser-text-layout'
import { ReaderPagedText } from '../page/paged-text'
import { ReaderPaginator } from '../pagination/reader-paginator'
import { testChapter, testMetrics } from '../pagination/test-chapter'
import { ReaderSelection } from './reader-selection'
import { selectableTextsIn } from './selectable-text'
import { selectionEdges } from './selection-edges'
import { bringSelectionTools, ReaderSelectionScope } from './selection-scope'
import { readerSelectedText } from './selection-spans'
import type { ReaderTextSelection } from './text-selection'

/**
 * As wide as the 350 px that show gives to the paginator.
 */
const host = document.body.appendChild(document.createElement('div'))
host.style.cssText = 'width: 350px; padding: 20px'
const selection = new ReaderSelection()
const tapPage = vi.fn()
const highlight = vi.fn()
// Stands for the page's own answer to a tap. The scope lies inside the host and stops a click
// while capturing, so a click it keeps for itself doesn't get here.
host.addEventListener('click', tapPage)

// The tools must be there before the first render: the scope then attaches its listeners in its
// layout effect, and a press straight after show is heard.
beforeAll(() => Promise.all([find(i18nService).ensureInitialized('en'), bringSelectionTools()]))
beforeEach(() => {
  tapPage.mockReset()
  highlight.mockReset()
})
// Unmounting runs what letSelect returned, which ends the listeners and clears the shared
// selection.
afterEach(() => render(null, host))

const english = [
  'The boatman said that the river changed its colour once a year, and that nobody had seen it.',
  'He coiled his rope.',
]
const others = Object.fromEntries(
  ['comment', 'explain', 'retranslate', 'note', 'correction', 'report'].map((name) => [name, { onTap: null }]),
)
const arabic = ['قال النوتيّ إنّ النهر يغيّر لونه مرّة كلّ عام، ولم يرَه أحد.', 'ثمّ طوى حبله.']

function show(paragraphs: readonly string[], textDirection: 'ltr' | 'rtl' = 'ltr', fontSize = 18) {
  const baseStyle = { fontSize, lineHeight: 1.8 }
  const metrics = testMetrics({ width: 350, firstPageHeight: 700, pageHeight: 700, baseStyle, textDirection })
  // Only the first page is shown, so the paragraphs of a test must fit into 700 px.
  const [page] = ReaderPaginator.layout(testChapter(paragraphs), metrics, browserTextLayout)
  const actionsOf = (passage: ReaderTextSelection) => ({ ...others, highlight: { onTap: () => highlight(passage) } })
  // A second call renders into the same host, so the mounted scope stays and only the text within
  // it changes. The tests of a new layout need that.
  render(
    <ReaderSelectionScope selection={selection} actionsOf={actionsOf}>
      <ReaderPagedText page={page!} annotations={[]} footnotes={[]} />
    </ReaderSelectionScope>,
    host,
  )
}

/** The middle of a word, or the place before or behind it. */
function pointAt(word: string, part: 'middle' | 'start' | 'end' = 'middle') {
  // The word must lie within one text; of several occurrences the first counts.
  const { laidOut, content } = selectableTextsIn(host).find((text) => text.content.includes(word))!
  const origin = laidOut.element.getBoundingClientRect()
  const start = content.indexOf(word)
  const [box] = laidOut.boxes(start, start + word.length)
  // The start is left in English and right in Arabic. For 'end' in Arabic both sides of the
  // comparison are false, so it gives the left edge.
  const isLeft = (part === 'start') === (getComputedStyle(laidOut.element).direction === 'ltr')
  const x = part === 'middle' ? (box!.left + box!.right) / 2 : isLeft ? box!.left : box!.right
  // The boxes count from the element's corner, while touches need places in the window.
  return { x: origin.left + x, y: origin.top + (box!.top + box!.bottom) / 2 }
}

/** A finger that rests so long on a word, and then goes on. */
function press(word: string, ...onwards: readonly TouchPoint[]) {
  // The clock is faked before the finger comes down, so that a timer begun by the touch is a fake
  // one too. The real clock is back before the finger moves on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const meanwhile = () => {
    vi.advanceTimersByTime(400)
    vi.useRealTimers()
  }
  return playTouch([{ ...pointAt(word), meanwhile }, ...onwards])
}

/** A finger that is up again at once, however busy the machine is. */
async function tap(word: string) {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await playTouch([pointAt(word)])
  // Timers that the touch left on the fake clock would be lost once the real one returns, so they
  // run now.
  vi.runOnlyPendingTimers()
  vi.useRealTimers()
}
const selectedText = () => readerSelectedText(selection.selected.peek()?.pieces ?? [])
/**
 * Finds the row and its scroll button as well, whose keys begin alike. Null while the menu is
 * away.
 */
const entry = (name: string) => host.querySelector<HTMLElement>(`[data-key="reader-selection-${name}"]`)

async function dragHandle(side: 'start' | 'end', to: { readonly x: number; readonly y: number }) {
  const { left, top, height } = host.querySelector(`[data-selection-handle=${side}]`)!.getBoundingClientRect()
  const grip = { x: left + 22, y: top + height / 2 }
  // Read before the drag moves them. With the edge at x 100, the grip at 90 and a target of 200,
  // the finger goes to 190.
  const { start, end } = selectionEdges(selection.selected.peek()!.pieces)!
  const edge = side === 'start' ? start : end
  // The finger stays as far from the place as it was from the end that it grabbed.
  await playTouch([grip, { x: to.x + grip.x - edge.x, y: to.y + grip.y - (edge.top + edge.bottom) / 2 }])
}

it.each([
  ['English', english, 'ltr', ['river', 'boatman', 'coiled'], 'boatman said that the river'],
  ['Arabic', arabic, 'rtl', ['النهر', 'النوتيّ', 'طوى'], 'النوتيّ إنّ النهر'],
] as const)('selects with a finger in %s', async (_, paragraphs, direction, [pressed, before, behind], passage) => {
  show(paragraphs, direction)
  await press(pressed)
  expect(selectedText()).toBe(pressed)

  await dragHandle('start', pointAt(before, 'start'))
  expect(selectedText()).toBe(passage)
  // Past the other handle, it takes up from there.
  await dragHandle('start', pointAt(behind, 'end'))
  // The end of the pressed word stays fixed and becomes the start, so the English text now runs
  // from " changed" to "coiled", over two paragraphs.
  const [first, second] = paragraphs as [string, string]
  expect(selectedText()).toBe(
    `${first.slice(first.indexOf(pressed) + pressed.length)}\n${second.slice(0, second.indexOf(behind) + behind.length)}`,
  )
  expect(tapPage).not.toHaveBeenCalled()
})

it('selects a paragraph with keys, and lets arrows move both ends', async () => {
  show(english)
  await userEvent.keyboard('{Shift>}{ArrowDown}{/Shift}')
  await expect.poll(selectedText).toBe(english[0])
  // The two plain arrows draw the end back to "seen"; the one with Alt moves the start past "The".
  await userEvent.keyboard('{Shift>}{ArrowLeft}{ArrowLeft}{Alt>}{ArrowRight}{/Alt}{/Shift}')
  // A word's edge may fall on either side of a space, so both outer spaces are optional.
  await expect.poll(selectedText).toMatch(/^ ?boatman said .* nobody had seen ?$/)
  expect(tapPage).not.toHaveBeenCalled()
})

it('takes whole words while the finger that pressed moves on, and keeps the page from moving with it', async () => {
  show(english)
  const scroll = vi.fn()
  host.addEventListener('touchmove', scroll)
  // The finger is lifted in the middle of "nobody", yet the whole word is taken.
  await press('river', pointAt('nobody'))
  expect(selectedText()).toBe('river changed its colour once a year, and that nobody')
  expect(scroll).not.toHaveBeenCalled()
  // The host outlives the test, and so would this listener.
  host.removeEventListener('touchmove', scroll)
})

it('selects nothing for a swipe or a short touch', async () => {
  show(english)
  const { x, y } = pointAt('river')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // The same 400 ms that select a word in press pass here only once the finger is 40 px away.
  await playTouch([
    { x, y },
    { x: x + 40, y, meanwhile: () => vi.advanceTimersByTime(400) },
  ])
  vi.useRealTimers()
  await tap('river')
  expect(selection.selected.peek()).toBeNull()
})

it('gives a tap beside the words no other meaning than to clear them', async () => {
  show(english)
  await press('river')
  // This first tap is used up by clearing; the second, with nothing selected, reaches the page.
  await tap('coiled')
  expect(selection.selected.peek()).toBeNull()
  expect(tapPage).not.toHaveBeenCalled()
  await tap('coiled')
  expect(tapPage).toHaveBeenCalledOnce()
})

it('keeps the words and their menu when their text is laid out anew, and lets go of them when they are gone', async () => {
  show(english)
  await press('river')
  await expect.poll(() => entry('highlight')).not.toBeNull()
  const menu = entry('highlight')
  show(english, 'ltr', 24)
  const end = () => selectionEdges(selection.selected.peek()!.pieces)?.end.x
  // The pieces are replaced some time after the render, so the end is polled until it stands where
  // the larger word ends.
  await expect.poll(end).toBeCloseTo(pointAt('river', 'end').x, 1)
  expect(selectedText()).toBe('river')
  // The very same element: a menu that was closed and opened again would fail here.
  expect(entry('highlight')).toBe(menu)
  // In capitals "river" is nowhere on the page, so the selection must end rather than move to
  // other letters.
  show([english[0]!.toUpperCase()])
  await expect.poll(() => selection.selected.peek()).toBeNull()
})

it('offers its menu again when the text is laid out anew while the window still changes', async () => {
  show(english)
  await press('river')
  await expect.poll(() => entry('highlight')).not.toBeNull()
  // The resize takes away the menu but not the words; the new layout then has to bring it back.
  window.dispatchEvent(new Event('resize'))
  await expect.poll(() => entry('highlight')).toBeNull()
  show(english, 'ltr', 24)
  await expect.poll(() => entry('highlight')).not.toBeNull()
  expect(selectedText()).toBe('river')
})

it('leaves its menu where it is while something else scrolls, and takes it away while the words do', async () => {
  show(english)
  await press('river')
  await expect.poll(() => entry('highlight')).not.toBeNull()
  const menu = entry('highlight')
  // That nothing happens can't be polled for, so this waits for a frame and a task after it.
  const nextFrame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
  const other = document.body.appendChild(document.createElement('div'))
  other.dispatchEvent(new Event('scroll'))
  await nextFrame()
  expect(entry('highlight')).toBe(menu)
  other.remove()
  // The host holds the words, unlike the element before.
  host.dispatchEvent(new Event('scroll'))
  await expect.poll(() => entry('highlight')).toBeNull()
})

it('scrolls a long menu on from where the language begins', async () => {
  // Taps that follow each other faster than the frames of a busy machine would hold up a smooth row.
  await reduceMotion('reduce')
  // The menu's row goes by its computed direction, which is inherited from here.
  document.documentElement.dir = 'rtl'
  show(arabic, 'rtl')
  await press('النهر')
  await expect.poll(() => entry('scroll-more')).not.toBeNull()
  // Each poll clicks once more, until the row has reached its end and the button is gone.
  const scrollOn = () => {
    entry('scroll-more')?.click()
    return entry('scroll-more')
  }
  await expect.poll(scrollOn).toBeNull()
  expect(entry('scroll')!.dataset.before).toBe('true')
  document.documentElement.dir = ''
  await reduceMotion('')
})

it('hands over the passage, and clears it first', async () => {
  show(english)
  await press('river')
  await expect.poll(() => entry('highlight')).not.toBeNull()
  // Checked inside the handler, because afterwards the order of clearing and calling could no
  // longer be told.
  highlight.mockImplementation(() => expect(selection.selected.peek()).toBeNull())
  entry('highlight')!.click()
  const start = english[0]!.indexOf('river')
  // "river" stands at 26 to 31 in the first paragraph.
  expect(highlight).toHaveBeenCalledWith({ chapterId: 'c1', spans: [{ paragraphIndex: 0, start, end: start + 5 }] })
})

it('says that words were copied only when they were', async () => {
  show(english)
  const said = vi.spyOn(VarnelToast, 'show')
  const logged = vi.spyOn(console, 'warn').mockReturnValue()
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new DOMException('no'))
  // The count is also the number of messages expected: none after the refused write, one after the
  // second. The warning stays at one through both rounds.
  for (const count of [0, 1]) {
    await press('river')
    await expect.poll(() => entry('copy')).not.toBeNull()
    entry('copy')!.click()
    await expect.poll(() => write.mock.calls.length).toBe(count + 1)
    // Meant for the next round, as this round's write has already been made.
    write.mockResolvedValueOnce()
    await expect.poll(() => said.mock.calls.length).toBe(count)
    expect(logged).toHaveBeenCalledOnce()
  }
  expect(write).toHaveBeenCalledWith('river')
  vi.restoreAllMocks()
})

it('follows what is selected with a mouse, until Escape', async () => {
  show(english)
  const [first, second] = selectableTextsIn(host).map(({ laidOut }) => laidOut.element.firstChild!)
  // From "nobody" to the second letter of the next paragraph, as a mouse would drag it.
  getSelection()!.setBaseAndExtent(first!, english[0]!.indexOf('nobody'), second!, 2)
  await expect.poll(selectedText).toBe('nobody had seen it.\nHe')
  // Handles are for fingers; the browser draws this selection itself.
  expect(host.querySelector('[data-selection-handle]')).toBeNull()
  await expect.poll(() => entry('highlight')).not.toBeNull()
  await userEvent.keyboard('{Escape}')
  expect(getSelection()!.isCollapsed).toBe(true)
  expect(selection.selected.peek()).toBeNull()
})
