/*
 * Runs axe over each gallery section in the light and the dark theme, in a real browser. The tests
 * share one host element and one set of English texts, and a section passes when axe reports no
 * violation.
 */
import axe from 'axe-core'
import { render } from 'preact'
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import { wcagRules } from '../../../tests/wcag-rules'
import { find } from '../../core/registry'
import { i18nService } from '../../text/i18n-service'
import { VarnelTheme } from '../../ui/theme/theme'
import { Gallery } from './gallery'

// "texts" is a list for those who write them.
const sections = Object.keys(import.meta.glob(['./sections/*.tsx', '!**/texts.tsx'])).map((path) =>
  path.replace(/^.*\/|\.tsx$/g, ''),
)
const host = document.body.appendChild(document.createElement('div'))
// The texts must be loaded before the first render, because the gallery looks up the i18n service
// while it draws.
beforeAll(() => find(i18nService).ensureInitialized('en'))
afterAll(() => render(null, host))

/** What fades in can't be read yet. */
function endMotion() {
  for (const motion of document.getAnimations()) {
    // Calling finish() on an animation that repeats forever throws, so endless ones are left
    // running.
    if (motion.effect?.getComputedTiming().endTime !== Infinity) motion.finish()
  }
}

/** What axe finds to complain about, a line each. */
async function faults(page: Element) {
  const { violations } = await axe.run(page, wcagRules)
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, any, all, none }) => `${id}: ${html} ${[...any, ...all, ...none][0]?.message}`),
  )
}

describe.each(['light', 'dark'] as const)('everybody can read and use what is drawn in the %s theme', (theme) => {
  beforeAll(async () => {
    // Takes down what the previous theme's last test drew before the theme changes.
    render(null, host)
    VarnelTheme.use(theme)
    await vi.waitFor(() => expect(document.documentElement.dataset.theme).toBe(theme))
  })

  it.each(sections)('%s', async (name) => {
    render(<Gallery only={name} />, host)
    // The heading is there from the start, so a second child shows that the lazily loaded part has
    // been drawn.
    await vi.waitFor(() => expect(host.querySelector('section')?.childElementCount).toBeGreaterThan(1), 10_000)
    endMotion()
    expect(await faults(host.querySelector('main')!)).toEqual([])
  })
})
