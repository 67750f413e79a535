/*
 * Sends wheel events with chosen times to turnByWheel in a real document and collects the steps it
 * reports, for pages below and beside each other.
 */
import { expect, it } from 'vitest'
import { turnByWheel } from './turn-by-wheel'

type Turn = readonly [after: number, deltaX: number, deltaY: number]
const down = (after: number): Turn => [after, 0, 40]

/** Which pages a wheel turned. Over the pane it first scrolls by 50 pixels. */
function turnsOf(turns: readonly Turn[], { isVertical = true, isOverPane = false } = {}) {
  const pages = document.body.appendChild(document.createElement('div'))
  pages.innerHTML = '<div style="height: 100px; overflow: auto"><p style="height: 150px; margin: 0"></p></div>'
  const pane = pages.querySelector('div')!
  const steps: number[] = []
  turnByWheel(pages, { isVertical, onTurn: (step) => steps.push(step) })
  let timeStamp = 0
  for (const [after, deltaX, deltaY] of turns) {
    timeStamp += after
    const event = new WheelEvent('wheel', { deltaX, deltaY, bubbles: true })
    // The browser sets this read-only value itself, so an own property hides it and no test has to
    // wait.
    Object.defineProperty(event, 'timeStamp', { value: timeStamp })
    const target = isOverPane ? pane : pages
    target.dispatchEvent(event)
    // A dispatched event scrolls nothing, so the pane is moved by hand, after the handler has seen
    // its old position.
    if (isOverPane) pane.scrollTop += deltaY
  }
  pages.remove()
  return steps
}

// In the drifting case 1 and 1 stay below the slop; the sums 3 and 10 then decide for down, and
// the 30 comes too late.
it.each<[string, readonly Turn[], number[], number[]]>([
  ['two notches of a wheel', [down(0), down(300)], [1, 1], []],
  ['two fingers that run out slowly', [down(0), ...Array.from({ length: 60 }, () => down(16))], [1], []],
  [
    'fingers that drift aside at the end',
    [
      [0, 1, 1],
      [16, 2, 9],
      [16, 30, 2],
    ],
    [1],
    [],
  ],
  [
    'fingers that go aside',
    [
      [0, 0, 1],
      [16, -9, 2],
    ],
    [],
    [-1],
  ],
])('after %s has turned one page for each movement', (_, turns, below, beside) => {
  expect([turnsOf(turns), turnsOf(turns, { isVertical: false })]).toEqual([below, beside])
})

// The pane stops at 50 after two events, but the movement already belongs to it. After 300
// milliseconds a new one begins and finds nothing left to scroll.
it('turns nothing when what was scrolled has come to its end, until the wheel is turned again', () => {
  const run = [down(0), down(16), down(16), down(16)]
  expect(turnsOf(run, { isOverPane: true })).toEqual([])
  expect(turnsOf([...run, down(300)], { isOverPane: true })).toEqual([1])
})
