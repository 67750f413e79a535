import { signal } from '@preact/signals'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { Navigator } from './navigator'
import { PageController } from './page-controller'
import { Borrowed, type PageModule, pageModule, type Route, type RouteInput } from './route'

class TestController extends PageController {
  backsAnswered = 0
  constructor(readonly input: RouteInput) {
    super()
  }
  override handleBack() {
    if (this.backsAnswered === 0) return false
    this.backsAnswered--
    return true
  }
}

const tab = new TestController({ arguments: null, parameters: {} })
const module = pageModule({ page: () => null, controller: (input) => new TestController(input) })
const route = (name: string, load: () => Promise<PageModule> = async () => module): Route => ({
  name,
  transition: 'slide',
  load,
})

let navigator: Navigator
const loaded = () => new Promise((resolve) => setTimeout(resolve))
const names = () => navigator.entries.value.map((entry) => entry.name)

beforeEach(async () => {
  navigator = new Navigator()
  navigator.configure({
    routes: [
      route('/'),
      route('/work'),
      route('/user'),
      route('/login'),
      route('/tab', async () => pageModule({ page: () => null, controller: () => new Borrowed(tab) })),
    ],
    redirect: (name) => (name === '/user' || name === '/nowhere' ? '/login' : null),
    unknown: '/',
  })
  navigator.push('/')
  await loaded()
})

describe('Navigator', () => {
  it('gives every opened page its own controller, also when a route stacks on itself', async () => {
    navigator.push('/work?workId=a%20b')
    navigator.push('/work', 'second')
    await loaded()
    const [, first, second] = navigator.entries.value
    expect(first?.controller).not.toBe(second?.controller)
    expect(first?.input).toEqual({ arguments: null, parameters: { workId: 'a b' } })
    expect(second?.input.arguments).toBe('second')
  })

  it('ignores a push of the page that is on top, unless asked to open it again', () => {
    navigator.push('/work', 1)
    navigator.push('/work', 2)
    expect(names()).toEqual(['/', '/work'])
    navigator.push('/work', 2, { again: true })
    expect(names()).toEqual(['/', '/work', '/work'])
  })

  it('asks the guard with the name alone and drops the arguments of a redirected push', () => {
    navigator.push('/user?userId=7', 'arguments')
    expect(names()).toEqual(['/', '/login'])
    expect(navigator.top.value?.input).toEqual({ arguments: null, parameters: {} })
  })

  it('opens the page that the guard leads to once', () => {
    navigator.push('/user')
    navigator.push('/user?userId=8', null, { again: true })
    expect(names()).toEqual(['/', '/login'])
  })

  it('leads unknown names to the route for them, without asking the guard', () => {
    navigator.push('/work')
    navigator.push('/nowhere')
    expect(names()).toEqual(['/', '/work', '/'])
  })

  it('replaces a page together with the sheets over it', () => {
    navigator.show({ kind: 'sheet', view: () => null })
    navigator.replace('/work')
    expect(names()).toEqual(['/work'])
  })

  it('answers the opener whichever way the page goes', async () => {
    const popped = navigator.push('/work')
    navigator.pop('chosen')
    const middle = navigator.push('/work')
    const middleEntry = navigator.top.value!
    const replaced = navigator.push('/login')
    navigator.close(middleEntry, 'closed')
    const swept = navigator.replace('/work')
    navigator.replaceAll('/')
    expect(await Promise.all([popped, middle, replaced, swept])).toEqual(['chosen', 'closed', undefined, undefined])
    expect(names()).toEqual(['/'])
  })

  it('closes the controllers it made and leaves borrowed ones open', async () => {
    navigator.push('/work')
    navigator.push('/tab')
    await loaded()
    const own = navigator.entries.value[1]!.controller!
    navigator.replaceAll('/')
    expect([own.isClosed, tab.isClosed]).toEqual([true, false])
  })

  it('makes no controller for a page that was closed before its code arrived', async () => {
    navigator.push('/work')
    const entry = navigator.top.value!
    navigator.pop()
    await loaded()
    expect(entry.controller).toBeNull()
  })

  it('lets the topmost entry answer a back press, and never closes the last page', async () => {
    navigator.push('/work')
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
    const controller = new TestController({ arguments: null, parameters: {} })
    const sheet = navigator.show({ kind: 'sheet', controller, closeWhen: isOver, view: () => null })
    navigator.show({ kind: 'dialog', name: 'above', view: () => null })
    isOver.value = true
    expect([names(), controller.isClosed, await sheet]).toEqual([['/', 'above'], true, undefined])
  })

  it('keeps what it replaces in sight until the new page has come in', () => {
    navigator.isShown = true
    navigator.replaceAll('/work')
    expect(navigator.mounted.value.map((entry) => entry.name)).toEqual(['/', '/work'])
    navigator.settle(navigator.top.value!)
    expect(navigator.mounted.value.map((entry) => entry.name)).toEqual(['/work'])
  })

  it('tells observers what is shown and what made way', () => {
    const shown = vi.fn()
    navigator.observe({ shown: (entry, other) => shown(entry.name, other?.name) })
    navigator.push('/work')
    navigator.pop()
    expect(shown.mock.calls).toEqual([
      ['/work', '/'],
      ['/', '/work'],
    ])
  })
})
