import { type ReadonlySignal, signal } from '@preact/signals'

export interface ScreenInsets {
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly left: number
}

const page = typeof document === 'undefined' ? null : document.documentElement

/** Lays out an unseen element and reads it again whenever its size changes. */
function probe(style: string, read: (element: HTMLElement) => void) {
  if (!page) return
  const element = document.createElement('div')
  element.ariaHidden = 'true'
  element.style.cssText = `position: fixed; visibility: hidden; pointer-events: none; ${style}`
  page.append(element)
  read(element)
  new ResizeObserver(() => read(element)).observe(element)
}

const insets = signal<ScreenInsets>({ top: 0, right: 0, bottom: 0, left: 0 })
probe(
  `inset: 0; padding: ${['top', 'right', 'bottom', 'left'].map((it) => `env(safe-area-inset-${it}, 0px)`).join(' ')}`,
  (element) => {
    const { paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(element)
    const [top, right, bottom, left] = [paddingTop, paddingRight, paddingBottom, paddingLeft].map(Number.parseFloat)
    insets.value = { top: top!, right: right!, bottom: bottom!, left: left! }
  },
)

const scale = signal(1)
probe('font-size: calc(100 * var(--text-unit, 1px)); height: 1em; width: 0', (element) => {
  scale.value = element.offsetHeight / 100
})

const keyboard = signal(0)
const [width, height] = [signal(0), signal(0)]

function readViewport() {
  width.value = innerWidth
  height.value = innerHeight
  const seen = visualViewport
  // A page that is zoomed in shows less of itself as well; that is no keyboard.
  keyboard.value = seen && seen.scale === 1 ? Math.max(0, Math.round(innerHeight - seen.height - seen.offsetTop)) : 0
}
if (page) {
  readViewport()
  addEventListener('resize', readViewport)
  visualViewport?.addEventListener('resize', readViewport)
  visualViewport?.addEventListener('scroll', readViewport)
}

/** What notches, rounded corners and system bars take from the page. Styles use `--safe-top` and its sisters. */
export const screenInsets: ReadonlySignal<ScreenInsets> = insets

/** How much larger than usual the reader wants text, as set on the device. */
export const textScale: ReadonlySignal<number> = scale

/** How much of the page's foot the on-screen keyboard covers. */
export const keyboardInset: ReadonlySignal<number> = keyboard

/** What is written in a field stays there. */
export function closeKeyboard(): void {
  const field = document.activeElement
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) field.blur()
}

/** For what is pressed beside a field: a press that took the focus would close the keyboard and lose the place in the text. */
export const keepKeyboard = (press: MouseEvent): void => press.preventDefault()

/** As large as the window; asking the browser instead has it lay out whatever has changed. */
export const windowSize: Readonly<Record<'width' | 'height', ReadonlySignal<number>>> = { width, height }

/** Phones stay upright, where the browser lets the app decide: it does on the home screen. Larger screens turn freely. */
export function keepPhoneUpright(): void {
  if (Math.min(screen.width, screen.height) >= 600) return
  // Not every browser that tells the orientation can hold it.
  const orientation = screen.orientation as { lock?(orientation: 'portrait'): Promise<void> } | undefined
  orientation?.lock?.('portrait').catch(() => {})
}
