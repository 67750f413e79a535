import { expect, it } from 'vitest'
import { VarnelWebDeferredFonts } from './deferred-fonts'

/** How many slices of a family are there. */
const slices = (family: string, style = 'normal') =>
  [...document.fonts].filter(
    (face) => face.family.replaceAll('"', '') === family && face.style === style && face.status === 'loaded',
  ).length

it('fetches the letters of the very text, from the faces that draw them, and no others', async () => {
  const arrivals = VarnelWebDeferredFonts.arrivals.value
  await VarnelWebDeferredFonts.ensureForLocaleTag('en', 'The keeper: 灯塔', 'far')
  await expect.poll(() => slices('Source Serif 4 Variable')).toBe(1)
  await expect.poll(() => slices('Source Serif 4 Variable', 'italic')).toBe(1)
  await expect.poll(() => slices('Noto Serif SC Variable')).toBeGreaterThan(0)
  expect(slices('Noto Serif SC Variable')).toBeLessThanOrEqual(2)
  await expect.poll(() => VarnelWebDeferredFonts.arrivals.value).toBeGreaterThan(arrivals)
})

it('tells also of letters that were there before the browser said that they began to load', async () => {
  const arrivals = VarnelWebDeferredFonts.arrivals.value
  const fontfaces = [new FontFace('quick', 'local("quick")')]
  document.fonts.dispatchEvent(new FontFaceSetLoadEvent('loadingdone', { fontfaces }))
  await expect.poll(() => VarnelWebDeferredFonts.arrivals.value).toBeGreaterThan(arrivals)
})
