import { reducedMotion } from '../../platform/motion-preference'
import { paintSystemBars } from '../../platform/system-bars'
import './colors.css'
import './tokens.css'
import './base.css'
import '../type/fit.css'
import '../type/typography.css'

export type ThemeMode = 'light' | 'dark' | 'system'

const root = () => document.documentElement

const paintBars = () => paintSystemBars(getComputedStyle(root()).backgroundColor)

let wanted: ThemeMode | null = null

/** A fade calls this late. By then the reader may have chosen again, so the choice is read here. */
function apply() {
  if (wanted === 'system' || wanted === null) delete root().dataset.theme
  else root().dataset.theme = wanted
  paintBars()
}

export const VarnelTheme = {
  /**
   * Recolours the whole page. The colours are custom properties, so nothing is drawn anew by us; where the browser can,
   * the old picture fades into the new one. The first call is start-up's: nothing is there yet that could fade.
   */
  use(mode: ThemeMode) {
    if (mode === wanted) return
    const isFirst = wanted === null
    wanted = mode
    // The bars also follow the device when evening comes.
    if (isFirst) matchMedia('(prefers-color-scheme: dark)').addEventListener('change', paintBars)
    const fades = !isFirst && !document.hidden && !reducedMotion.peek() && 'startViewTransition' in document
    if (fades) document.startViewTransition(apply).ready.catch(() => {})
    else apply()
  },

  /** Gives the device's bars the page's own colour back, after somebody has painted them. */
  paintBars,
}
