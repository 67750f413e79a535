import { signal } from '@preact/signals'
import { developerLog } from '../../core/developer-log'
import { isGuest, presentAccount } from '../../core/present-account'
import { sendAgain, sendOnce } from '../../net/sent'

/**
 * What the reader has switched on or off here, such as a saved work or a subscription. A choice shows at once on every
 * page, and goes before what the server says, whose answers may be older. Its owner forgets it with the account.
 */
export class OwnChoices {
  private readonly chosen = signal<ReadonlyMap<string, boolean>>(new Map())
  private readonly pendingIds = signal<ReadonlySet<string>>(new Set())

  /** `name` stands before the id in the developer log when a choice could not be saved. */
  constructor(
    private readonly source: string,
    private readonly name: string,
  ) {}

  /** `fallback` is what the page's own answer says. */
  isOn = (id: string, fallback: boolean): boolean => this.chosen.value.get(id) ?? fallback

  /** The server's count with the reader's own change in it. */
  count = (id: string, count: number, fallback: boolean, isOn = this.isOn(id, fallback)): number =>
    Math.max(0, count + Number(isOn) - Number(fallback))

  isPending = (id: string): boolean => this.pendingIds.value.has(id)

  get hasPending(): boolean {
    return this.pendingIds.value.size > 0
  }

  /**
   * Chooses, and lets `save` tell the server, again after a lost answer. False when it refused: then the choice before
   * comes back. Without any answer `read` asks how it stands; where not even that is known, the choice stays. A second tap
   * waits for the first; nothing comes back for another account.
   */
  async choose(
    id: string,
    isOn: boolean,
    save: () => Promise<unknown>,
    read?: () => Promise<boolean>,
  ): Promise<boolean> {
    if (id === '' || this.pendingIds.peek().has(id) || isGuest()) return false
    const account = presentAccount()
    const previous = this.chosen.peek().get(id)
    this.mark(id, true)
    this.put(id, isOn)
    const sent = await (read ? sendAgain : sendOnce)(save)
    let stands: boolean | undefined = isOn
    if (sent.end !== 'done') {
      developerLog(this.source, `${this.name}：${id}`, sent.failure)
      const found = sent.end === 'unknown' && read ? await sendOnce(read) : null
      stands = found?.end === 'done' ? found.answer : found ? isOn : previous
    }
    if (account !== presentAccount()) return sent.end === 'done'
    this.put(id, stands)
    this.mark(id, false)
    return stands === isOn
  }

  reset(): void {
    this.chosen.value = new Map()
    this.pendingIds.value = new Set()
  }

  private put(id: string, isOn: boolean | undefined): void {
    const chosen = new Map(this.chosen.peek())
    if (isOn === undefined) chosen.delete(id)
    else chosen.set(id, isOn)
    this.chosen.value = chosen
  }

  private mark(id: string, isPending: boolean): void {
    const ids = new Set(this.pendingIds.peek())
    if (isPending) ids.add(id)
    else ids.delete(id)
    this.pendingIds.value = ids
  }
}
