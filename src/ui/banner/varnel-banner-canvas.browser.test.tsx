/*
 * Mounts a banner in a real browser, first with a picture that does not exist and then with one
 * that should load.
 */
import { render } from 'preact'
import { afterEach, expect, it } from 'vitest'
import type { ExploreBannerLayout } from '../../api/explore/banner-layout'
import { VarnelBannerCanvas } from './varnel-banner-canvas'

/**
 * The canvas fills whatever holds it, so the host needs a size of its own.
 */
const host = document.body.appendChild(document.createElement('div'))
host.style.cssText = 'width: 300px; height: 150px'
afterEach(() => render(null, host))

const layoutWith = (imageUrl: string): ExploreBannerLayout => ({
  background: { type: 'image', colors: [], beginX: 0, beginY: -1, imageUrl, scrim: 0 },
  foregrounds: [],
  textBlock: { anchor: { x: -1, y: 0 }, widthRatio: 0.6, align: 'start' },
  texts: [{ role: 'title', text: 'Composed', color: '#ffffff', size: 'm', maxLines: 1, fill: null }],
  ribbon: null,
})

it('gives way to its fallback as a whole when one picture fails, and tries again with a new layout', async () => {
  render(<VarnelBannerCanvas layout={layoutWith('asset:assets/images/none.png')} fallback="Plain" />, host)
  await expect.poll(() => host.textContent).toBe('Plain')
  // `layoutWith` builds a new object, which is not the one remembered as failed, so the banner is
  // composed again at once.
  render(<VarnelBannerCanvas layout={layoutWith('asset:assets/images/shelf_oak.png')} fallback="Plain" />, host)
  expect(host.textContent).toBe('Composed')
})
