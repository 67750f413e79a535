/*
 * Opens a sheet in the navigator, plays one slow pull on it through the browser's debugging
 * protocol, and logs the geometry and the touch events that reach the panel. Its one expectation
 * is that the sheet settles.
 */
import { render } from 'preact'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { cdp } from 'vitest/browser'
import { navigator } from '../../navigation/navigator'
import { NavigatorView } from '../../navigation/navigator-view'
import '../theme/theme'
import { VarnelSheetRoute } from './varnel-sheet-route'

const host = document.body.appendChild(document.createElement('div'))

it('x', async () => {
  render(<NavigatorView navigator={navigator} failed={() => null} />, host)
  navigator.show({
    kind: 'sheet',
    view: (entry) => (
      <VarnelSheetRoute entry={entry} canDismiss={() => true} enterTime={250} height={600}>
        <button>hello</button>
      </VarnelSheetRoute>
    ),
  })
  // The entry settles when the slide in has finished, so the rectangle logged below is that of a
  // panel at rest.
  await expect.poll(() => navigator.top.value?.phase.value).toBe('settled')
  const panel = document.querySelector('section')!
  console.log(
    JSON.stringify(panel.getBoundingClientRect()),
    innerWidth,
    innerHeight,
    JSON.stringify(window.frameElement?.getBoundingClientRect()),
    parent.innerWidth,
    document.activeElement?.outerHTML.slice(0, 80),
  )
  const log: string[] = []
  for (const t of ['touchstart', 'touchmove', 'touchend', 'touchcancel'] as const)
    panel.addEventListener(t, (e) =>
      log.push(
        `${t} ${Math.round(e.timeStamp)} ${e.changedTouches[0]!.clientX} ${e.changedTouches[0]!.clientY} ${e.cancelable}`,
      ),
    )
  const session = cdp()
  const frame = window.frameElement!.getBoundingClientRect()
  // The test runs in a frame while the protocol counts from the outer page, so the frame's offset
  // is added. A `touchEnd` must carry no points, which is why its `y` goes unused.
  const touch = (type: string, y: number, timestamp?: number) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      timestamp,
      touchPoints: type === 'touchEnd' ? [] : [{ x: frame.left + 100, y: frame.top + y }],
    } as never)
  // The protocol takes seconds, not milliseconds. By these stamps the finger rests for 0.6 seconds
  // between the last move and its release.
  const now = Date.now() / 1000
  await touch('touchStart', 400, now)
  await touch('touchMove', 420, now + 0.1)
  await touch('touchMove', 500, now + 0.2)
  await touch('touchMove', 550, now + 0.3)
  await touch('touchEnd', 0, now + 0.9)
  console.log(log.join('\n'), performance.now())
})
