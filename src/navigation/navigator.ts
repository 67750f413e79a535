import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { type ComponentChildren, h } from 'preact'
import { bringPage } from './bring-page'
import type { PageController } from './page-controller'
import type { ArgumentsOf, Destination, PageFile, Route, RouteArguments, RouteName, RouteTable } from './route'
import { type EntryKind, StackEntry } from './stack-entry'

interface RouteRules {
  readonly routes: Partial<RouteTable>
  readonly load: <Name extends RouteName>(name: Name) => ReturnType<PageFile<RouteArguments[Name]>>
  /** The route to open instead, without arguments; null to let the reader pass. */
  readonly redirect: (name: RouteName, isOpenToGuests: boolean) => RouteName | null
  /** Where addresses lead that no route understands. */
  readonly unknown: RouteName
  /** Asks the reader whether changes may be lost. */
  readonly confirmLoss?: () => Promise<boolean>
}

interface Target {
  readonly name: RouteName
  readonly route: Route<unknown>
  readonly args: unknown
  readonly isOpenToGuests: boolean
}

export interface OverlayOptions {
  readonly kind: Exclude<EntryKind, 'page'>
  readonly name?: string
  readonly handleBack?: () => boolean
  /** Belongs to the entry and closes with it. */
  readonly controller?: PageController
  /** Takes the entry away at once when it turns true, wherever it stands: what it shows is gone. */
  readonly closeWhen?: ReadonlySignal<boolean>
  readonly view: (entry: StackEntry) => ComponentChildren
}

/** Told of pages, sheets and dialogs that come and go. `other` is what was on top before, or what left. */
export interface NavigationObserver {
  shown(entry: StackEntry, other: StackEntry | null): void
}

/**
 * The stack of open pages, sheets and dialogs. `entries` is the stack as the program sees it; `mounted` also holds what
 * is still sliding away. A view that animates says so by `isShown`; without one, changes take effect at once.
 */
export class Navigator {
  private readonly stack = signal<readonly StackEntry[]>([])
  private readonly mountedEntries = signal<readonly StackEntry[]>([])
  private readonly observers: NavigationObserver[] = []
  private rules: RouteRules = {
    routes: {},
    load: async (name) => {
      throw new Error(`No route for ${name}`)
    },
    redirect: () => null,
    unknown: '/' as RouteName,
  }
  /** Entries that a new one replaces once it has come in. */
  private readonly replacedBy = new Map<StackEntry, readonly StackEntry[]>()
  isShown = false

  readonly top: ReadonlySignal<StackEntry | null> = computed(() => this.stack.value.at(-1) ?? null)
  readonly topPage: ReadonlySignal<StackEntry | null> = computed(
    () => this.stack.value.findLast((entry) => entry.kind === 'page') ?? null,
  )

  /** What the page in front calls itself; empty for the app's own. */
  readonly heading = signal('')

  get entries(): ReadonlySignal<readonly StackEntry[]> {
    return this.stack
  }

  get mounted(): ReadonlySignal<readonly StackEntry[]> {
    return this.mountedEntries
  }

  /** The open pages, bottom to top. */
  get pages(): readonly StackEntry[] {
    return this.stack.peek().filter((entry) => entry.kind === 'page')
  }

  /** The name of the topmost page's route. */
  get currentRoute(): string | null {
    return this.topPage.peek()?.name ?? null
  }

  configure(rules: RouteRules): void {
    this.rules = rules
  }

  /** Fetches the code of a page that will soon be opened. */
  prepare(name: RouteName): void {
    this.codeOf(name).catch(() => {})
  }

  /** The code of a page, to show it outside the stack, such as in a sheet. */
  codeOf = <Name extends RouteName>(name: Name): ReturnType<PageFile<RouteArguments[Name]>> => this.rules.load(name)

  observe(observer: NavigationObserver): void {
    this.observers.push(observer)
  }

  isOnTop(entry: StackEntry): boolean {
    return this.top.value === entry
  }

  /** Whether a page at rest lies over this one, so that it need not be drawn. */
  isCovered(entry: StackEntry): boolean {
    const mounted = this.mountedEntries.value
    const above = mounted.slice(mounted.indexOf(entry) + 1)
    return above.some((other) => other.kind === 'page' && other.phase.value === 'settled')
  }

  /**
   * Opens a page over the others. The promise ends with the page, whichever way it goes. The page that is on top already
   * isn't opened again with the same arguments, so that two quick taps open it once.
   */
  push<Name extends RouteName>(name: Name, ...args: ArgumentsOf<Name>): Promise<unknown> {
    return this.go({ name, args: args[0] as RouteArguments[Name] })
  }

  /** The same for a destination that was named elsewhere, such as by an address. */
  go({ name, args }: Destination): Promise<unknown> {
    const target = this.resolve(name, args)
    const [first] = this.pages
    // The page that lies below all others is there for as long as the app: whoever asks for it goes back to it.
    if (first && isSame(first, target)) this.popUntil((entry) => entry === first)
    if (this.isCurrent(target)) return Promise.resolve(undefined)
    const entry = this.createPage(target)
    this.add(entry)
    return entry.result
  }

  /** The page that an address means, such as "/reader?workId=7"; null when it means none. */
  destinationOf(address: string): Destination | null {
    const { pathname, searchParams } = new URL(address, 'https://app.invalid')
    const name = pathname as RouteName
    const route = this.rules.routes[name] as Route<unknown> | undefined
    if (!route) return null
    // Nothing is called that: in the path of a request it would name something else.
    const named = [...searchParams].filter(([, value]) => value !== '.' && value !== '..')
    const args = route.address?.(Object.fromEntries(named))
    return args === null ? null : { name, args: args as RouteArguments[RouteName] }
  }

  /** Opens a page in the place of the topmost one, and of the sheets over that. */
  replace<Name extends RouteName>(name: Name, ...args: ArgumentsOf<Name>): Promise<unknown> {
    const stack = this.stack.peek()
    const topPage = stack.findLastIndex((entry) => entry.kind === 'page')
    return this.open(this.resolve(name, args[0]), stack.slice(Math.max(0, topPage)))
  }

  /** Begins with these pages in the place of everything, the last one in front. Nothing moves. */
  begin(first: Destination, ...others: readonly Destination[]): void {
    void this.open(this.resolve(first.name, first.args), this.stack.peek())
    this.settle(this.top.peek()!)
    for (const page of others) {
      void this.go(page)
      this.settle(this.top.peek()!)
    }
  }

  /** Opens a page in the place of everything. */
  replaceAll<Name extends RouteName>(name: Name, ...args: ArgumentsOf<Name>): Promise<unknown> {
    return this.open(this.resolve(name, args[0]), this.stack.peek())
  }

  /** Opens a sheet or dialog; its view draws barrier and motion itself and calls `settle` and `unmount`. */
  show<R = unknown>({ name = '', view, closeWhen, ...options }: OverlayOptions): Promise<R | undefined> {
    if (closeWhen?.peek()) {
      options.controller?.close()
      return Promise.resolve(undefined)
    }
    const entry = new StackEntry({ ...options, name })
    entry.content.value = () => view(entry)
    this.add(entry)
    if (closeWhen) void entry.result.then(closeWhen.subscribe((isOver) => isOver && this.remove(entry)))
    return entry.result as Promise<R | undefined>
  }

  /** Closes the topmost entry without asking it. */
  pop(result?: unknown): void {
    const top = this.top.peek()
    if (top) this.close(top, result)
  }

  /** Closes an entry wherever it stands. */
  close(entry: StackEntry, result?: unknown): void {
    const stack = this.stack.peek()
    if (!stack.includes(entry)) return
    const wasOnTop = stack.at(-1) === entry
    this.stack.value = stack.filter((other) => other !== entry)
    entry.end(result)
    if (!this.isShown || !wasOnTop) this.unmount(entry)
    const below = this.top.peek()
    if (wasOnTop && below) this.tell(below, entry)
  }

  /** Closes the page of a controller, also when others lie over it: what it shows is gone, or done with. */
  closePageOf(controller: PageController, result?: unknown): void {
    const entry = this.stack.peek().find((entry) => entry.controller === controller)
    if (entry) this.close(entry, result)
  }

  /** Closes an entry that cannot slide away any more. */
  remove(entry: StackEntry): void {
    this.close(entry)
    this.unmount(entry)
  }

  /** Closes everything above the first entry from the top that passes; the first page stays in any case. */
  popUntil(passes: (entry: StackEntry) => boolean): void {
    const stack = this.stack.peek()
    const firstPage = stack.findIndex(({ kind }) => kind === 'page')
    const index = Math.max(firstPage, stack.findLastIndex(passes))
    const above = stack.slice(index + 1)
    for (const entry of above.slice(0, -1)) this.close(entry)
    const top = above.at(-1)
    if (top) this.close(top)
  }

  /**
   * What every back gesture, key and button calls. The topmost entry may handle it itself; the last page stays. False
   * when there was nothing to go back from, so that the reader leaves the app.
   */
  back(): boolean {
    const top = this.top.peek()
    if (!top) return false
    if (top.handleBack()) return true
    if (this.stack.peek().length === 1) return false
    this.leave(top)
    return true
  }

  /** Closes an entry for the reader, who is asked before changes get lost. False when it stays for now. */
  leave(entry: StackEntry): boolean {
    const { confirmLoss } = this.rules
    if (confirmLoss && entry.hasChanges()) {
      void confirmLoss().then((mayGo) => mayGo && this.close(entry))
      return false
    }
    this.close(entry)
    return true
  }

  /** Whether something would be lost if the app ended now. */
  hasChanges = (): boolean => this.stack.peek().some((entry) => entry.hasChanges())

  /** The entry has come in; what it replaced can go. */
  settle(entry: StackEntry): void {
    if (!entry.isOpen) return
    entry.phase.value = 'settled'
    this.unmountReplaced(entry)
  }

  /** The entry has gone out of sight. */
  unmount(entry: StackEntry): void {
    this.unmountReplaced(entry)
    this.mountedEntries.value = this.mountedEntries.peek().filter((other) => other !== entry)
  }

  private unmountReplaced(entry: StackEntry): void {
    const replaced = this.replacedBy.get(entry) ?? []
    this.replacedBy.delete(entry)
    for (const other of replaced) this.unmount(other)
  }

  private resolve(name: RouteName, args: unknown, skipRedirect = false): Target {
    const { routes, redirect, unknown } = this.rules
    const route = (routes[name] ?? routes[unknown]) as Route<unknown> | undefined
    if (!route) throw new Error(`No route for ${name}`)
    const { guests = false } = route
    const isOpenToGuests = typeof guests === 'function' ? guests(args) : guests
    const elsewhere = skipRedirect ? null : redirect(name, isOpenToGuests)
    // The other route opens without arguments: they were meant for the first one.
    if (elsewhere) return this.resolve(elsewhere, undefined, true)
    return { name: routes[name] ? name : unknown, route, args, isOpenToGuests }
  }

  private isCurrent(target: Target): boolean {
    const top = this.topPage.peek()
    return top !== null && isSame(top, target)
  }

  private open(target: Target, replaced: readonly StackEntry[]): Promise<unknown> {
    const entry = this.createPage(target)
    this.replacedBy.set(entry, replaced)
    this.stack.value = this.stack.peek().filter((other) => !replaced.includes(other))
    this.add(entry)
    for (const other of replaced) other.end(undefined, 'replaced')
    return entry.result
  }

  private createPage({ route, ...target }: Target): StackEntry {
    const entry = new StackEntry({ kind: 'page', ...target, transition: route.transition })
    const load = () => this.codeOf(target.name) as ReturnType<PageFile<unknown>>
    void bringPage(entry.trouble, load, (module) => {
      if (entry.isOpen) entry.mount(module, (controller) => h(module.page, { controller }))
    })
    return entry
  }

  private add(entry: StackEntry): void {
    const previous = this.top.peek()
    this.stack.value = [...this.stack.peek(), entry]
    this.mountedEntries.value = [...this.mountedEntries.peek(), entry]
    if (!this.isShown) this.settle(entry)
    this.tell(entry, previous)
  }

  private tell(shown: StackEntry, other: StackEntry | null): void {
    for (const observer of this.observers) observer.shown(shown, other)
  }
}

const isSame = (entry: StackEntry, { name, args }: Target) =>
  entry.name === name && JSON.stringify(entry.args) === JSON.stringify(args)

export const navigator = new Navigator()
