import { signal } from '@preact/signals'
import { isGuest } from '../../core/present-account'
import type { Failure } from '../../platform/failure'
import { Switches, type Wish } from './switches'

export interface Choice extends Omit<Wish<boolean>, 'state' | 'save'> {
  readonly save: () => Promise<unknown>
}

/**
 * What the reader has switched on or off here, such as a saved work or a subscription. A choice shows at once on every
 * page, and goes before what a page's own answer says, which may be older. Its owner forgets it with the account.
 */
export class OwnChoices {
  private readonly chosen = signal<ReadonlyMap<string, boolean>>(new Map())
  private readonly switches: Switches<boolean>
  /** Why the latest choice came to nothing. */
  refusal: Failure | null = null

  /** `name` stands before the id in the developer log when a choice could not be saved. */
  constructor(source: string, name: string) {
    const show = (id: string, isOn: boolean) => {
      this.chosen.value = new Map(this.chosen.peek()).set(id, isOn)
    }
    this.switches = new Switches({ source, name, isOn: (isOn) => isOn, show })
  }

  /** `fallback` is what the page's own answer says. */
  isOn = (id: string, fallback: boolean): boolean => this.chosen.value.get(id) ?? fallback

  /** The server's count with the reader's own change in it. */
  count = (id: string, count: number, fallback: boolean, isOn = this.isOn(id, fallback)): number =>
    Math.max(0, count + Number(isOn) - Number(fallback))

  isPending = (id: string): boolean => this.switches.isPending(id)

  get hasPending(): boolean {
    return this.switches.hasPending
  }

  /** False when it doesn't stand as the reader chose: then what was before has come back. */
  choose(id: string, isOn: boolean, { save, ...ways }: Choice): Promise<boolean> {
    const saveAs = async () => {
      await save()
      return isOn
    }
    return this.turn(id, { ...ways, state: isOn, save: saveAs })
  }

  protected async turn(id: string, wish: Wish<boolean>): Promise<boolean> {
    if (id === '' || isGuest()) return false
    const before = this.chosen.peek().get(id) ?? !wish.state
    this.refusal = await this.switches.turn(id, before, wish)
    return this.refusal === null
  }

  /** A new answer of the server tells what other devices have chosen since; null where it doesn't say. */
  learn(read: (id: string) => boolean | null): void {
    const known = [...this.chosen.peek()].map(([id, isOn]): [string, boolean] => [
      id,
      this.switches.isPending(id) ? isOn : (read(id) ?? isOn),
    ])
    this.chosen.value = new Map(known)
  }

  reset(): void {
    this.chosen.value = new Map()
  }
}
