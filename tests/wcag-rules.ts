import type { RunOptions } from 'axe-core'

/** What the gallery and the journeys ask axe about: WCAG 2.2 AA. */
export const wcagRules: RunOptions = {
  runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
  rules: {
    // Takes "All, 3" for another name than "All 3".
    'label-content-name-mismatch': { enabled: false },
    // Browsers let the keyboard into scrolling regions by themselves.
    'scrollable-region-focusable': { enabled: false },
  },
}
