import { signal } from '@preact/signals'
import { developerLog } from '../../core/developer-log'
import { isGuest, sameAccount } from '../../core/present-account'
import { type Sent, sendAgain, sendOnce } from '../../net/sent'
import { betterMoment } from '../../platform/better-moment'

export interface Choice {
  readonly isOn: boolean
  readonly save: () => Promise<unknown>
  /** How it stands with the server, asked when nobody knows whether `save` has arrived. */
  readonly read: () => Promise<boolean>
  /** Saving turns it round, whatever the reader meant: never to be repeated. */
  readonly flips?: boolean
}

interface UnderWay {
  /** The latest: the reader may have tapped again meanwhile. */
  wish: Choice
  readonly end: Promise<boolean>
}

/** Between two questions how it stands, in milliseconds. */
const pause = 30_000

/**
 * What the reader has switched on or off here, such as a saved work or a subscription. A choice shows at once on every
 * page, and goes before what the server says, whose answers may be older. Its owner forgets it with the account.
 */
export class OwnChoices {
  private readonly chosen = signal<ReadonlyMap<string, boolean>>(new Map())
  private readonly underWay = signal<ReadonlyMap<string, UnderWay>>(new Map())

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

  /** The reader may choose anew meanwhile. */
  isPending = (id: string): boolean => this.underWay.value.has(id)

  get hasPending(): boolean {
    return this.underWay.value.size > 0
  }

  /**
   * Shows the choice and tells the server. False when the server refused it: then what was before comes back. Several
   * taps in a row end as the last one says. Nothing comes back for another account.
   */
  choose(id: string, wish: Choice): Promise<boolean> {
    if (id === '' || isGuest()) return Promise.resolve(false)
    const previous = this.chosen.peek().get(id)
    this.chosen.value = changed(this.chosen.peek(), id, wish.isOn)
    const running = this.underWay.peek().get(id)
    if (running) {
      running.wish = wish
      return running.end
    }
    const underWay: UnderWay = { wish, end: Promise.resolve().then(() => this.settle(id, underWay, previous)) }
    this.underWay.value = changed(this.underWay.peek(), id, underWay)
    return underWay.end
  }

  reset(): void {
    this.chosen.value = new Map()
    this.underWay.value = new Map()
  }

  private async settle(id: string, underWay: UnderWay, previous: boolean | undefined): Promise<boolean> {
    const isSameAccount = sameAccount()
    const wasOn = previous ?? !underWay.wish.isOn
    let stands = previous
    let wish: Choice
    do {
      wish = underWay.wish
      const sent = await (wish.flips ? sendOnce : sendAgain)(wish.save)
      if (sent.end !== 'done') developerLog(this.source, `${this.name}：${id}`, sent.failure)
      if (sent.end === 'done') stands = wish.isOn
      else if (sent.end === 'unknown') stands = await this.read(wish, isSameAccount)
      if (!isSameAccount()) return sent.end === 'done'
    } while (underWay.wish !== wish && underWay.wish.isOn !== (stands ?? wasOn))
    this.chosen.value = changed(this.chosen.peek(), id, stands)
    this.underWay.value = changed(this.underWay.peek(), id, undefined)
    return stands === underWay.wish.isOn
  }

  /** Asks until somebody knows. */
  private async read({ read, isOn }: Choice, isSameAccount: () => boolean): Promise<boolean | undefined> {
    for (;;) {
      const found: Sent<boolean> = await sendOnce(read)
      if (found.end === 'done') return found.answer
      if (found.end === 'refused') return undefined
      await betterMoment(pause)
      if (!isSameAccount()) return isOn
    }
  }
}

function changed<T>(map: ReadonlyMap<string, T>, id: string, value: T | undefined): ReadonlyMap<string, T> {
  const next = new Map(map)
  if (value === undefined) next.delete(id)
  else next.set(id, value)
  return next
}
