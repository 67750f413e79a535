import { type ReadonlySignal, signal } from '@preact/signals'
import { Sending } from '../../common/sending/sending'
import { type Sent, sendOnce } from '../../net/sent'

interface Ways<R, T> {
  readonly save: (change: R) => Promise<T>
  /** Asked how things stand when nobody knows whether a change has arrived. */
  readonly read: () => Promise<T>
  readonly failed: () => string
}

/** What the account keeps and a tap changes: the choice shows at once, and the server has the last word. */
export class AccountSetting<R, T> {
  private readonly shown = signal<T | null>(null)
  readonly sending: Sending<R, T>

  constructor(
    name: string,
    private readonly ways: Ways<R, T>,
  ) {
    this.sending = new Sending(name, { send: ways.save, failed: ways.failed })
  }

  /** Null until the server has said it. */
  get value(): ReadonlySignal<T | null> {
    return this.shown
  }

  show = (value: T): void => {
    this.shown.value = value
  }

  /** `expected` shows meanwhile. */
  change = async (change: R, expected = this.shown.peek()): Promise<Sent<T> | null> => {
    if (this.sending.isBusy.peek()) return null
    const before = this.shown.peek()
    this.shown.value = expected
    const sent = await this.sending.run(change)
    if (sent?.end === 'done') this.shown.value = sent.answer
    else {
      const found = sent?.end === 'unknown' ? await sendOnce(this.ways.read) : null
      this.shown.value = found?.end === 'done' ? found.answer : before
      // Now it is known: trying again would turn the switch back.
      if (found?.end === 'done') {
        const hasArrived = JSON.stringify(found.answer) === JSON.stringify(expected)
        this.sending.error.value = hasArrived ? null : this.ways.failed
      }
    }
    return sent
  }
}
