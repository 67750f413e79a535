import { reducedMotion } from '../../platform/motion-preference'
import './colors.css'
import './tokens.css'
import './base.css'
import '../type/typography.css'

export type ThemeMode = 'light' | 'dark' | 'system'

const root = () => document.documentElement

function apply(mode: ThemeMode) {
  if (mode === 'system') delete root().dataset.theme
  else root().dataset.theme = mode
}

let isSet = false

export const VarnelTheme = {
  /**
   * Recolours the whole page. The colours are custom properties, so nothing is drawn anew by us; where the browser can,
   * the old picture fades into the new one. The first call is start-up's: nothing is there yet that could fade.
   */
  use(mode: ThemeMode) {
    const fades = isSet && !document.hidden && !reducedMotion.peek() && 'startViewTransition' in document
    isSet = true
    if ((root().dataset.theme ?? 'system') === mode) return
    if (fades) document.startViewTransition(() => apply(mode)).ready.catch(() => {})
    else apply(mode)
  },
}
