import { reducedMotion } from '../../platform/motion-preference'
import { paintSystemBars } from '../../platform/system-bars'
import './colors.css'
import './tokens.css'
import './base.css'
import '../type/typography.css'

export type ThemeMode = 'light' | 'dark' | 'system'

const root = () => document.documentElement

const paintBars = () => paintSystemBars(getComputedStyle(root()).backgroundColor)

function apply(mode: ThemeMode) {
  if (mode === 'system') delete root().dataset.theme
  else root().dataset.theme = mode
  paintBars()
}

let isSet = false

/** Once, at the start: from then on the bars also follow the device when evening comes. */
function start() {
  isSet = true
  paintBars()
  matchMedia('(prefers-color-scheme: dark)').addEventListener('change', paintBars)
}

export const VarnelTheme = {
  /**
   * Recolours the whole page. The colours are custom properties, so nothing is drawn anew by us; where the browser can,
   * the old picture fades into the new one. The first call is start-up's: nothing is there yet that could fade.
   */
  use(mode: ThemeMode) {
    const fades = isSet && !document.hidden && !reducedMotion.peek() && 'startViewTransition' in document
    if (!isSet) start()
    if ((root().dataset.theme ?? 'system') === mode) return
    if (fades) document.startViewTransition(() => apply(mode)).ready.catch(() => {})
    else apply(mode)
  },
}
