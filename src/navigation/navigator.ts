import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { type ComponentChildren, h } from 'preact'
import { bringPage } from './bring-page'
import type { PageController } from './page-controller'
import { RouteInput } from './route'
import { RouteFinder, type RouteRules, type RouteTarget } from './route-finder'
import { type EntryKind, StackEntry } from './stack-entry'

export interface PushOptions {
  /** Opens the page although the same one is on top already. */
  readonly again?: boolean
  readonly backSwipe?: boolean
  readonly transition?: 'mirrored'
  /** For places that guests reach by an open link. */
  readonly skipRedirect?: boolean
}

export interface OverlayOptions {
  readonly kind: Exclude<EntryKind, 'page'>
  readonly name?: string
  readonly handleBack?: () => boolean
  /** Belongs to the entry and closes with it. */
  readonly controller?: PageController
  /** Takes the entry away at once when it turns true, wherever it stands: what it shows has lost its ground. */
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
  private routes = new RouteFinder({ routes: [], redirect: () => null, unknown: '' })
  /** Entries that a new one replaces once it has come in. */
  private readonly replacedBy = new Map<StackEntry, readonly StackEntry[]>()
  isShown = false

  readonly top: ReadonlySignal<StackEntry | null> = computed(() => this.stack.value.at(-1) ?? null)
  readonly topPage: ReadonlySignal<StackEntry | null> = computed(
    () => this.stack.value.findLast((entry) => entry.kind === 'page') ?? null,
  )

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
    this.routes = new RouteFinder(rules)
  }

  /** Fetches the code of a page that will soon be opened. */
  prepare(name: string): void {
    this.routes
      .find(name)
      ?.load()
      .catch(() => {})
  }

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

  /** Opens a page over the others. The promise ends with the page, whichever way it goes. */
  push<R = unknown>(location: string, args?: unknown, options: PushOptions = {}): Promise<R | undefined> {
    const target = this.routes.resolve(location, args, options.skipRedirect)
    const mayRepeat = options.again && !target.isRedirected
    if (!mayRepeat && this.isCurrent(target)) return Promise.resolve(undefined)
    const entry = this.createPage(target, options)
    this.add(entry)
    return entry.result as Promise<R | undefined>
  }

  /** Opens a page in the place of the topmost one, and of the sheets over that. */
  replace(location: string, args?: unknown): Promise<unknown> {
    const stack = this.stack.peek()
    const topPage = stack.findLastIndex((entry) => entry.kind === 'page')
    return this.open(location, args, stack.slice(Math.max(0, topPage)))
  }

  /** Opens a page in the place of everything. */
  replaceAll(location: string, args?: unknown): Promise<unknown> {
    return this.open(location, args, this.stack.peek())
  }

  /** Opens a sheet or dialog; its view draws barrier and motion itself and calls `settle` and `unmount`. */
  show<R = unknown>({ name = '', view, closeWhen, ...options }: OverlayOptions): Promise<R | undefined> {
    if (closeWhen?.peek()) {
      options.controller?.close()
      return Promise.resolve(undefined)
    }
    const entry = new StackEntry({ ...options, name, input: RouteInput.none })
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

  /** Closes an entry that cannot slide away any more. */
  remove(entry: StackEntry): void {
    this.close(entry)
    this.unmount(entry)
  }

  /** Closes everything above the first entry from the top that passes. */
  popUntil(passes: (entry: StackEntry) => boolean): void {
    const stack = this.stack.peek()
    const index = stack.findLastIndex(passes)
    const above = stack.slice(index + 1)
    for (const entry of above.slice(0, -1)) this.close(entry)
    const top = above.at(-1)
    if (top) this.close(top)
  }

  /**
   * What every back gesture, key and button calls. The topmost entry may answer it itself; the last page stays.
   * False when there was nothing to go back from, so that the reader leaves the app.
   */
  back(): boolean {
    const top = this.top.peek()
    if (!top) return false
    if (top.handleBack()) return true
    if (this.stack.peek().length === 1) return false
    this.close(top)
    return true
  }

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

  private isCurrent({ route, input }: RouteTarget): boolean {
    const top = this.topPage.peek()
    return top?.name === route.name && sameTexts(top.input.parameters, input.parameters)
  }

  private open(location: string, args: unknown, replaced: readonly StackEntry[]): Promise<unknown> {
    const entry = this.createPage(this.routes.resolve(location, args))
    this.replacedBy.set(entry, replaced)
    this.stack.value = this.stack.peek().filter((other) => !replaced.includes(other))
    this.add(entry)
    for (const other of replaced) other.end(undefined, 'replaced')
    return entry.result
  }

  private createPage({ route, input }: RouteTarget, options: PushOptions = {}): StackEntry {
    const transition = options.transition ?? route.transition
    const entry = new StackEntry({ kind: 'page', name: route.name, input, transition, backSwipe: options.backSwipe })
    void bringPage(entry.trouble, route.load, (module) => {
      if (entry.isOpen) entry.mount(module, ({ page }, controller) => h(page, { controller }))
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

const sameTexts = (a: Readonly<Record<string, string>>, b: Readonly<Record<string, string>>) =>
  Object.keys(a).length === Object.keys(b).length && Object.keys(a).every((key) => a[key] === b[key])

export const navigator = new Navigator()
