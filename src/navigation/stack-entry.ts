import { signal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import type { PageTrouble } from './bring-page'
import type { PageController } from './page-controller'
import type { PageModule, PageTransition } from './route'

export type EntryKind = 'page' | 'sheet' | 'dialog'

/** entering → settled → (dragged → settled)* → leaving, or replaced: it stays in sight until what replaces it is in */
export type EntryPhase = 'entering' | 'settled' | 'dragged' | 'leaving' | 'replaced'

export interface EntryOptions {
  readonly kind: EntryKind
  /** The route's name; sheets and dialogs may have none. */
  readonly name: string
  /** What a page was opened with. */
  readonly args?: unknown
  /** Whether it may stay when nobody is signed in any more. */
  readonly isOpenToGuests?: boolean
  readonly transition?: PageTransition
  /** Asked before a back gesture, key or button closes the entry; true when that was handled otherwise. */
  readonly handleBack?: () => boolean
  /** The entry's own, for a sheet or dialog; that of a page comes with the page's code. */
  readonly controller?: PageController
}

let lastId = 0

/** One open page, sheet or dialog. Owns its controller and gives its opener a result. */
export class StackEntry {
  readonly id = ++lastId
  readonly kind: EntryKind
  readonly name: string
  readonly args: unknown
  readonly isOpenToGuests: boolean
  readonly transition: PageTransition
  readonly phase = signal<EntryPhase>('entering')
  /** What to draw; null while the page's code is still on its way. */
  readonly content = signal<(() => ComponentChildren) | null>(null)
  /** What keeps the page from being drawn, if anything. */
  readonly trouble = signal<PageTrouble | null>(null)
  readonly result: Promise<unknown>
  controller: PageController | null
  private answer!: (result: unknown) => void
  private readonly ownHandleBack: (() => boolean) | undefined

  constructor(options: EntryOptions) {
    this.kind = options.kind
    this.name = options.name
    this.args = options.args
    this.isOpenToGuests = options.isOpenToGuests ?? true
    this.transition = options.transition ?? 'slide'
    this.ownHandleBack = options.handleBack
    this.controller = options.controller ?? null
    this.result = new Promise((resolve) => {
      this.answer = resolve
    })
  }

  get isOpen(): boolean {
    const phase = this.phase.peek()
    return phase !== 'leaving' && phase !== 'replaced'
  }

  mount(module: PageModule<unknown>, draw: (controller: PageController) => ComponentChildren): void {
    const controller = module.controller(this.args)
    this.controller = controller
    this.content.value = () => draw(controller)
  }

  handleBack(): boolean {
    return this.ownHandleBack?.() ?? this.controller?.handleBack() ?? false
  }

  hasChanges = (): boolean => this.isOpen && (this.controller?.hasChanges() ?? false)

  /** Ends the entry: its opener gets the result, its controller closes. What is drawn may still slide away. */
  end(result: unknown, phase: 'leaving' | 'replaced' = 'leaving'): void {
    this.phase.value = phase
    this.controller?.close()
    this.answer(result)
  }
}
