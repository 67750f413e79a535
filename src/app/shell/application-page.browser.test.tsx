import { render } from 'preact'
import { expect, it, vi } from 'vitest'
import { PageController } from '../../navigation/page-controller'
import { pageModule } from '../../navigation/route'
import { TabContent } from './application-page'
import { TabPage } from './tab-page'

it('offers to try again when the page cannot be had, and tells its controller once it shows', async () => {
  const onReady = vi.fn()
  class TestController extends PageController {
    protected override onReady = onReady
  }
  const module = pageModule({ page: () => <p>the page</p>, controller: () => new TestController() })
  const load = vi.fn(async () => ({ default: module })).mockRejectedValueOnce(new TypeError('no network'))
  const tab = new TabPage(load)
  const host = document.body.appendChild(document.createElement('div'))
  render(<TabContent tab={tab} />, host)

  tab.visit()
  await expect.poll(() => host.querySelector('button')).not.toBeNull()
  host.querySelector('button')!.click()
  await expect.poll(() => host.textContent).toBe('the page')
  await expect.poll(() => onReady.mock.calls.length).toBe(1)
})
