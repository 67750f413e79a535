import type { AccountRecord } from './account-record'

/** Who has left for the code in their inbox finds the form as it was, also when the device has closed the app meanwhile. */
export interface AwaitedCode {
  readonly mode: 'login' | 'register'
  readonly identifier: string
  readonly displayName: string
  /** When nobody waits for it any more, in milliseconds. */
  readonly until: number
}

export const awaitedCode: AccountRecord<AwaitedCode | null> = {
  key: 'sign_in.awaited_code',
  fromJson(json) {
    const awaited = json as AwaitedCode | null
    return awaited && awaited.until > Date.now() ? awaited : null
  },
}
