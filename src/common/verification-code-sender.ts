import { computed, signal, untracked } from '@preact/signals'
import type { AuthVerificationCodeDelivery } from '../api/auth/auth-user'
import { BackendApiError } from '../net/backend-api-error'
import { insistently } from '../net/sent'

/** Has codes sent by e-mail: one at a time, and the next no sooner than the server allows. */
export class VerificationCodeSender {
  private readonly sending = signal(false)
  /** When the next may be asked for, in milliseconds, by what the code is for. */
  private readonly pauses = signal<Readonly<Record<string, number>>>({})
  private readonly now = signal(Date.now())
  private timer: ReturnType<typeof setInterval> | undefined
  private isStopped = false

  readonly isSending = computed(() => this.sending.value)
  readonly retrySeconds = computed(() => {
    const end = this.pauses.value[this.subject()] ?? 0
    return Math.max(0, Math.round((end - this.now.value) / 1000))
  })
  readonly isAllowed = computed(() => !this.sending.value && this.retrySeconds.value === 0)

  /** `subject` names the address and the purpose of the present code; for another there is no need to wait. */
  constructor(private readonly subject: () => string) {}

  /** Fails as the request does. */
  async send(request: () => Promise<AuthVerificationCodeDelivery>): Promise<void> {
    if (!this.isAllowed.peek()) return
    const subject = untracked(this.subject)
    this.sending.value = true
    try {
      const seconds = await insistently(secondsAfter(request))
      if (!this.isStopped) this.countDown(subject, seconds)
    } finally {
      this.sending.value = false
    }
  }

  /** When its page closes. */
  stop(): void {
    this.isStopped = true
    clearInterval(this.timer)
  }

  /** Goes by the clock, so that it is right after a pause of the app. */
  private countDown(subject: string, seconds: number): void {
    this.now.value = Date.now()
    this.pauses.value = { ...this.pauses.peek(), [subject]: Date.now() + seconds * 1000 }
    clearInterval(this.timer)
    this.timer = setInterval(() => {
      this.now.value = Date.now()
      if (Object.values(this.pauses.peek()).every((end) => end <= Date.now())) clearInterval(this.timer)
    }, 1000)
  }
}

/** Until the next one. "Too soon" for a second try says that the first is on its way, though its answer got lost. */
function secondsAfter(request: () => Promise<AuthVerificationCodeDelivery>): () => Promise<number> {
  let isSecond = false
  return async () => {
    try {
      return (await request()).retryAfterSeconds
    } catch (thrown) {
      const isOnItsWay = isSecond && thrown instanceof BackendApiError && thrown.isRateLimited
      const seconds = isOnItsWay ? Number.parseInt(thrown.params.retry_after_seconds ?? '', 10) : 0
      isSecond = true
      if (!seconds) throw thrown
      return seconds
    }
  }
}
