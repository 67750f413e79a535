export interface SentCode {
  readonly to: string
  readonly purpose: string
  readonly code: string
  readonly sentAt: number
}

const lifetime = 10 * 60_000
const pause = 60_000

/** The codes that would have gone out by e-mail. Each serves once. */
export class VerificationCodes {
  /** Everything sent so far, the newest last; a test reads here what a reader finds in the inbox. */
  readonly sent: SentCode[] = []
  private readonly used = new Set<SentCode>()
  /** Lets a developer see the code that the app asks for. */
  onSent: ((sent: SentCode) => void) | null = null

  send(to: string, purpose: string): SentCode {
    const code = String(crypto.getRandomValues(new Uint32Array(1))[0]! % 1_000_000).padStart(6, '0')
    const sent = { to: to.trim().toLowerCase(), purpose, code, sentAt: Date.now() }
    this.sent.push(sent)
    this.onSent?.(sent)
    return sent
  }

  expiryOf = ({ sentAt }: Pick<SentCode, 'sentAt'>): string => new Date(sentAt + lifetime).toISOString()

  /** How long nobody may ask for another, in seconds. */
  secondsToWait(to: string, purpose: string): number {
    const newest = this.newest(to, purpose)
    return newest ? Math.max(0, Math.ceil((newest.sentAt + pause - Date.now()) / 1000)) : 0
  }

  isRight(to: string, purpose: string, code: string): boolean {
    const newest = this.newest(to, purpose)
    return newest?.code === code && !this.used.has(newest) && newest.sentAt + lifetime > Date.now()
  }

  use(to: string, purpose: string, code: string): boolean {
    const isRight = this.isRight(to, purpose, code)
    if (isRight) this.used.add(this.newest(to, purpose)!)
    return isRight
  }

  private newest(to: string, purpose: string): SentCode | undefined {
    const wanted = to.trim().toLowerCase()
    return this.sent.findLast((sent) => sent.to === wanted && sent.purpose === purpose)
  }
}
