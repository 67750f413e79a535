import type { Account } from './accounts'

/** What an area keeps for each account; begins with what a new account has. */
export class PerAccount<T> {
  private readonly values = new Map<string, T>()

  constructor(private readonly initial: (account: Account) => T) {}

  of = (account: Account): T => this.values.get(account.userId) ?? this.initial(account)

  set(account: Account, value: T): T {
    this.values.set(account.userId, value)
    return value
  }
}
