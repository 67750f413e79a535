import { computed, signal } from '@preact/signals'
import type { AuthVerificationCodeDelivery } from '../api/auth/auth-answers'

/** Has codes sent by e-mail: one at a time, and the next no sooner than the server allows. */
export class VerificationCodeSender {
  private readonly sending = signal(false)
  private readonly secondsLeft = signal(0)
  private timer: ReturnType<typeof setInterval> | undefined
  private isStopped = false

  readonly isSending = computed(() => this.sending.value)
  readonly retrySeconds = computed(() => this.secondsLeft.value)
  readonly isAllowed = computed(() => !this.sending.value && this.secondsLeft.value === 0)

  /** Fails as the request does. */
  async send(request: () => Promise<AuthVerificationCodeDelivery>): Promise<void> {
    if (!this.isAllowed.peek()) return
    this.sending.value = true
    try {
      const { retryAfterSeconds } = await request()
      if (!this.isStopped) this.countDown(retryAfterSeconds)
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
  private countDown(seconds: number): void {
    const end = Date.now() + seconds * 1000
    const tick = () => {
      this.secondsLeft.value = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (this.secondsLeft.peek() === 0) clearInterval(this.timer)
    }
    this.timer = setInterval(tick, 1000)
    tick()
  }
}
