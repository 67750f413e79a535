import { signal } from '@preact/signals'
import { render } from 'preact'
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ReaderFeedCollection } from '../../../api/collections/collection'
import { find, provide } from '../../../core/registry'
import { LocalStorageService, localStorageService } from '../../../core/storage/local-storage-service'
import { memoryDevice } from '../../../core/storage/memory-device'
import { httpUtil } from '../../../net/http-util'
import { testHttp } from '../../../net/test-http'
import { i18nService } from '../../../text/i18n-service'
import '../../../ui/theme/theme'
import type { HomeActions } from '../actions/home-actions'
import type { HomeController } from '../home-controller'
import { BooklistCard } from './booklist-card'
import { BooklistDiscussions } from './booklist-discussions'

const host = document.body.appendChild(document.createElement('div'))
host.style.height = '700px'
const posts = [1, 2].map((number) => ({ id: `post-${number}`, body: `Umbrella ${number}` }))
/**
 * Addresses with "/discussion" get the two posts; other requests get the collection, whose
 * discussion is open.
 */
const answer = async ({ url }: Request) =>
  Response.json(url.includes('/discussion') ? { items: posts } : { collection_id: 'rain', discussion_status: 'open' })

// Texts, network and storage have to be in place before the first drawing, as the card looks up
// its sessions while it draws.
beforeAll(async () => {
  await find(i18nService).ensureInitialized('en')
  provide(httpUtil, testHttp(answer))
  provide(localStorageService, await LocalStorageService.open(memoryDevice(), 'test'))
})
// Drawing null unmounts the card, which also ends its observers and timers.
afterEach(() => render(null, host))

it('counts its works beside its posts, and leads from a post to that post', async () => {
  // Eighteen books are counted though none is listed, so the 18 on the tab can't come from the
  // length of the list.
  const booklist = ReaderFeedCollection({ collection_id: 'rain', title: 'Rain', book_count: 18 })
  const openBooklist = vi.fn()
  const actions = { openBooklist, discussions: new BooklistDiscussions() }
  // The current key equals the item's key, which puts the card in view; without that it would not
  // ask for its discussions.
  const controller = { feed: { current: signal({ key: 'rain' }), nextWork: () => null } }
  render(
    <BooklistCard
      item={{ kind: 'booklist', key: 'rain', booklist }}
      controller={controller as unknown as HomeController}
      actions={actions as unknown as HomeActions}
    />,
    host,
  )
  const tabs = page.getByRole('tab')
  await expect.element(tabs.nth(1)).toHaveTextContent('18')
  // This third tab exists once the posts have arrived, so the click has to wait for it.
  await userEvent.click(tabs.nth(2))
  await userEvent.click(page.getByRole('button', { name: 'Umbrella 2' }))
  expect(openBooklist).toHaveBeenCalledWith(booklist, { discussionId: 'post-2', openDiscussion: true })
})
