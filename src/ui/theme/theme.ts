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

export const VarnelTheme = {
  /**
   * Recolours the whole page. The colours are custom properties, so nothing is drawn anew by us; where the browser can,
   * the old picture fades into the new one.
   */
  use(mode: ThemeMode) {
    if ((root().dataset.theme ?? 'system') === mode) return
    if (!document.startViewTransition || document.hidden || reducedMotion.peek()) apply(mode)
    else document.startViewTransition(() => apply(mode)).ready.catch(() => {})
  },
}
