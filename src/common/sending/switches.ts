import { signal } from '@preact/signals'
import { developerLog } from '../../core/developer-log'
import { presentAccount, sameAccount } from '../../core/present-account'
import { isOnlyThisTry, sendAgain, sendOnce } from '../../net/sent'
import { betterMoment } from '../../platform/better-moment'
import type { Failure } from '../../platform/failure'

export interface Wish<S> {
  readonly state: S
  /** Tells the server, which may say how it stands now. */
  readonly save: () => Promise<S | undefined>
  /** How it stands with the server, asked when nobody knows whether `save` has arrived. */
  readonly read: () => Promise<S>
  /** Saving turns it round, whatever the reader meant: never to be repeated. */
  readonly flips?: boolean
  /** It was sent before, and nobody knows whether it has arrived. */
  readonly isOpen?: boolean
}

interface UnderWay<S> {
  /** The latest: the reader may have tapped again meanwhile. */
  wish: Wish<S>
  readonly end: Promise<Failure | null>
}

interface SwitchesOptions<S> {
  readonly source: string
  /** Stands before the id in the developer log when a wish could not be saved. */
  readonly name: string
  readonly isOn: (state: S) => boolean
  readonly show: (id: string, state: S) => void
}

/** Readers who come out of a tunnel ask for much at once, and may be turned away. */
const isUndecided = (failure: Failure): boolean => failure.isServerAway || isOnlyThisTry(failure)

/** Between two questions how it stands, in milliseconds. */
const pause = 30_000

/**
 * What a reader switches on and off with one tap, such as a like: it shows at once, and in the end as the server has it.
 * Several taps in a row end as the last one says. Where only the switch counts, `OwnChoices` keeps it as well.
 */
export class Switches<S> {
  private readonly underWay = signal<ReadonlyMap<string, UnderWay<S>>>(new Map())

  constructor(private readonly options: SwitchesOptions<S>) {}

  /** The reader may turn it again meanwhile. */
  isPending = (id: string): boolean => this.underWay.value.has(nameOf(id))

  get hasPending(): boolean {
    return [...this.underWay.value.keys()].some((name) => name.startsWith(nameOf('')))
  }

  /** Null when it stands as the reader wished, else why not. `before` is what comes back when the server refuses. */
  turn(id: string, before: S, wish: Wish<S>): Promise<Failure | null> {
    this.options.show(id, wish.state)
    const running = this.underWay.peek().get(nameOf(id))
    if (running) {
      running.wish = wish
      return running.end
    }
    const underWay: UnderWay<S> = { wish, end: Promise.resolve().then(() => this.settle(id, underWay, before)) }
    this.underWay.value = new Map(this.underWay.peek()).set(nameOf(id), underWay)
    return underWay.end
  }

  private async settle(id: string, underWay: UnderWay<S>, before: S): Promise<Failure | null> {
    const { isOn, show, source, name } = this.options
    const isSameAccount = sameAccount()
    let stands = before
    let failure: Failure | null = null
    let wish: Wish<S>
    // The network was away for the wish, and is back for the question how it stands: only now the wish can be fulfilled.
    let timesAway = 0
    do {
      if (timesAway > 1) await betterMoment(pause)
      if (!isSameAccount()) return failure
      wish = underWay.wish
      const sent = await (wish.flips ? sendOnce(wish.save) : sendAgain(wish.save, wish.isOpen || timesAway > 0))
      failure = sent.end === 'done' ? null : sent.failure
      if (failure) developerLog(source, `${name}：${id}`, failure)
      if (sent.end === 'done') stands = sent.answer ?? wish.state
      else if (sent.end === 'unknown') stands = (await this.read(wish, isSameAccount)) ?? stands
      if (!isSameAccount()) return failure
      const wasAway = sent.end === 'unknown' && !wish.flips && isUndecided(sent.failure)
      timesAway = wasAway ? timesAway + 1 : 0
    } while ((underWay.wish !== wish || timesAway > 0) && isOn(underWay.wish.state) !== isOn(stands))
    show(id, stands)
    const others = new Map(this.underWay.peek())
    others.delete(nameOf(id))
    this.underWay.value = others
    return isOn(stands) === isOn(underWay.wish.state) ? null : failure
  }

  /** Asks until somebody knows; null when the server won't say. */
  private async read({ read }: Wish<S>, isSameAccount: () => boolean): Promise<S | null> {
    for (; isSameAccount(); await betterMoment(pause)) {
      const found = await sendOnce(read)
      if (found.end === 'done') return found.answer
      if (found.end === 'refused') return null
    }
    return null
  }
}

/** Who signs in next begins anew, also on a page that stays: what the former one left ends by itself. */
const nameOf = (id: string): string => `${presentAccount()} ${id}`
