/*
 * Draws two components over the shared text service and switches its language, expecting the page
 * to follow without another call to `render`.
 */
import { render } from 'preact'
import { expect, it } from 'vitest'
import { find } from '../core/registry'
import { VarnelFormat } from './format'
import { VarnelFormatText } from './format-text'
import { i18nService } from './i18n-service'
import { useText } from './use-text'

const Ago = () => <p>{useText(VarnelFormatText).yesterday}</p>
const Readers = () => <b>{VarnelFormat.count(15_000)}</b>

it('rewrites what is on screen when the language changes', async () => {
  const service = find(i18nService)
  await service.ensureInitialized('en')
  const page = document.createElement('main')
  render([<Ago key="ago" />, <Readers key="readers" />], page)
  expect(page.textContent).toBe('yesterday15K')
  await service.useLocale('zh-CN')
  // Polled, since the redraw may come after the switch has resolved. Chinese shortens 15,000 by
  // ten thousands, hence 1.5万.
  await expect.poll(() => page.textContent).toBe('昨天1.5万')
  render(null, page)
})
