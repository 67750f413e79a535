import { signal } from '@preact/signals'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { BookDetailArguments } from '../common/route-arguments/works-routes'
import { Navigator } from './navigator'
import { PageController } from './page-controller'
import { pageModule } from './route'

class TestController extends PageController {
  backsAnswered = 0
  constructor(readonly args: unknown) {
    super()
  }
  override handleBack() {
    if (this.backsAnswered === 0) return false
    this.backsAnswered--
    return true
  }
}

const module = pageModule({ page: () => null, controller: (args: unknown) => new TestController(args) })
const load = async () => ({ default: module })
const page = { guests: true }

let navigator: Navigator
const loaded = () => new Promise((resolve) => setTimeout(resolve))
const names = () => navigator.entries.value.map((entry) => entry.name)
const work = (workId: string) => new BookDetailArguments(workId)

beforeEach(async () => {
  navigator = new Navigator()
  navigator.configure({
    routes: {
      '/': page,
      '/book-detail': { ...page, address: ({ workId }) => (workId ? work(workId) : null) },
      '/profile/my-ratings': { ...page, guests: false },
      '/login': page,
    },
    load,
    redirect: (_name, isOpenToGuests) => (isOpenToGuests ? null : '/login'),
    unknown: '/',
  })
  navigator.push('/')
  await loaded()
})

describe('Navigator', () => {
  it('gives every opened page its own controller, also when a route stacks on itself', async () => {
    navigator.push('/book-detail', work('a'))
    navigator.push('/book-detail', work('b'))
    await loaded()
    const [, first, second] = navigator.entries.value
    expect(first?.controller).not.toBe(second?.controller)
    expect([first?.args, second?.args]).toEqual([{ workId: 'a' }, { workId: 'b' }])
  })

  it('opens a page once for two quick taps', () => {
    navigator.push('/book-detail', work('a'))
    navigator.push('/book-detail', work('a'))
    expect(names()).toEqual(['/', '/book-detail'])
  })

  it('goes back to the first page instead of opening another', () => {
    const first = navigator.top.value
    navigator.push('/book-detail', work('a'))
    navigator.push('/')
    expect([names(), navigator.top.value]).toEqual([['/'], first])
  })

  it('leads a guest to sign-in, once and without what was to be opened', () => {
    navigator.push('/profile/my-ratings')
    navigator.push('/profile/my-ratings')
    expect(names()).toEqual(['/', '/login'])
    expect(navigator.top.value?.args).toBeUndefined()
  })

  it.each([
    ['/book-detail?workId=a%20b', { name: '/book-detail', args: { workId: 'a b' } }],
    ['/book-detail', null],
    ['/login?next=x', { name: '/login', args: undefined }],
    ['/nowhere', null],
  ])('reads the address %s', (address, expected) => {
    expect(navigator.destinationOf(address)).toEqual(expected)
  })

  it('replaces a page together with the sheets over it', () => {
    navigator.show({ kind: 'sheet', view: () => null })
    navigator.replace('/book-detail', work('a'))
    expect(names()).toEqual(['/book-detail'])
  })

  it('answers the opener whichever way the page goes', async () => {
    const popped = navigator.push('/book-detail', work('a'))
    navigator.pop('chosen')
    const middle = navigator.push('/book-detail', work('a'))
    const middleEntry = navigator.top.value!
    const replaced = navigator.push('/login')
    navigator.close(middleEntry, 'closed')
    const swept = navigator.replace('/book-detail', work('a'))
    navigator.replaceAll('/')
    expect(await Promise.all([popped, middle, replaced, swept])).toEqual(['chosen', 'closed', undefined, undefined])
    expect(names()).toEqual(['/'])
  })

  it('closes the controllers it made', async () => {
    navigator.push('/book-detail', work('a'))
    await loaded()
    const controller = navigator.entries.value[1]!.controller!
    navigator.replaceAll('/')
    expect(controller.isClosed).toBe(true)
  })

  it('makes no controller for a page that was closed before its code arrived', async () => {
    navigator.push('/book-detail', work('a'))
    const entry = navigator.top.value!
    navigator.pop()
    await loaded()
    expect(entry.controller).toBeNull()
  })

  it('lets the topmost entry answer a back press, and never closes the last page', async () => {
    navigator.push('/book-detail', work('a'))
    await loaded()
    ;(navigator.top.value!.controller as TestController).backsAnswered = 1
    const sheet = navigator.show({ kind: 'sheet', view: () => null })
    expect([navigator.back(), names().length]).toEqual([true, 2])
    expect([navigator.back(), names().length]).toEqual([true, 2])
    expect([navigator.back(), names().length]).toEqual([true, 1])
    expect([navigator.back(), names().length]).toEqual([false, 1])
    expect(await sheet).toBeUndefined()
  })

  it('takes a sheet away from under others when its ground is gone, and closes its controller', async () => {
    const isOver = signal(false)
    const controller = new TestController(null)
    const sheet = navigator.show({ kind: 'sheet', controller, closeWhen: isOver, view: () => null })
    navigator.show({ kind: 'dialog', name: 'above', view: () => null })
    isOver.value = true
    expect([names(), controller.isClosed, await sheet]).toEqual([['/', 'above'], true, undefined])
  })

  it('keeps what it replaces in sight until the new page has come in', () => {
    navigator.isShown = true
    navigator.replaceAll('/book-detail', work('a'))
    expect(navigator.mounted.value.map((entry) => entry.name)).toEqual(['/', '/book-detail'])
    navigator.settle(navigator.top.value!)
    expect(navigator.mounted.value.map((entry) => entry.name)).toEqual(['/book-detail'])
  })

  it('tells observers what is shown and what made way', () => {
    const shown = vi.fn()
    navigator.observe({ shown: (entry, other) => shown(entry.name, other?.name) })
    navigator.push('/book-detail', work('a'))
    navigator.pop()
    expect(shown.mock.calls).toEqual([
      ['/book-detail', '/'],
      ['/', '/book-detail'],
    ])
  })

  it('asks before it leaves a page with changes, which stays until the reader agrees', async () => {
    const mayGo = [false, true]
    const routes = { '/': page, '/book-detail': { ...page, address: () => null } }
    const confirmLoss = vi.fn(async () => mayGo.shift() ?? false)
    navigator.configure({ routes, load, redirect: () => null, unknown: '/', confirmLoss })
    navigator.push('/book-detail', work('a'))
    await loaded()
    const { controller } = navigator.top.peek()!
    vi.spyOn(controller!, 'hasChanges').mockReturnValue(true)
    for (const names of [['/', '/book-detail'], ['/']]) {
      expect(navigator.back()).toBe(true)
      await loaded()
      expect(navigator.entries.value.map(({ name }) => name)).toEqual(names)
    }
  })
})
