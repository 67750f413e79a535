import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { authApi } from '../api/auth/auth-api'
import { saveAuthTokenFrom } from '../api/auth/auth-token'
import { applicationTab } from '../common/application-tab'
import { find } from '../core/registry'
import { localStorageService } from '../core/storage/local-storage-service'
import { navigator } from '../navigation/navigator'
import type { Destination, RouteName } from '../navigation/route'
import { reduceMotion } from '../platform/test-browser'
import { routeTable } from './route-table'
import { startUp } from './start-up'

const tabs = { '/home': 'home', '/explore': 'explore', '/create-center': 'createCenter', '/shelf': 'shelf' } as const
/** The splash leads on to another page by itself, and the main page is there already, with its tabs. */
const shell: readonly string[] = ['/splash', '/', '/profile', ...Object.keys(tabs)]
/** Shows a picture that was just chosen, which no address can name. */
const unaddressed: readonly string[] = ['/profile/profile-edit/avatar-crop']
const names = (Object.keys(routeTable) as RouteName[]).filter((name) => ![...shell, ...unaddressed].includes(name))
/** An address that names everything a page may ask for. */
const address = new Proxy<Readonly<Record<string, string>>>({}, { get: () => '1' })
function open(name: RouteName): void {
  const args = routeTable[name].address?.(address)
  if (args === null) throw new Error(`${name} can't be opened by an address that names all parameters`)
  void navigator.go({ name, args } as Destination)
}

beforeAll(async () => {
  await reduceMotion('reduce')
  document.body.innerHTML = '<div id="app"></div>'
  await startUp()
  await vi.waitFor(() => expect(navigator.currentRoute).toBe('/'), 20_000)
}, 30_000)
afterAll(() => reduceMotion(''))

it('lets guests open what is theirs, and leads them to sign-in from everything else', () => {
  for (const name of names) {
    open(name)
    expect(navigator.currentRoute).toBe(routeTable[name].guests ? name : '/login')
    void navigator.replaceAll('/')
  }
})

it('opens every page, also over all others', async () => {
  const token = await find(authApi).login({ identifier: 'reader@varnel.example', password: 'paper-and-ink' })
  saveAuthTokenFrom(find(localStorageService), token)
  const entries = names.map((name) => {
    open(name)
    return navigator.top.peek()!
  })
  const opened = () => entries.map(({ name, trouble, controller }) => [name, trouble.value, controller !== null])
  await expect.poll(opened, { timeout: 60_000 }).toEqual(names.map((name) => [name, null, true]))

  for (const [name, tab] of Object.entries(tabs)) {
    open(name as RouteName)
    expect([navigator.pages.length, applicationTab.peek()]).toEqual([1, tab])
  }
}, 70_000)
