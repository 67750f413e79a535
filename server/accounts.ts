export interface Account {
  readonly userId: string
  readonly accountName: string
  readonly email: string
  readonly password: string
  readonly displayName: string
  readonly defaultLocale: string
  readonly nativeLocale: string
  readonly ageBand: string
}

type NewAccount = Omit<Account, 'userId' | 'accountName'>

/** Who can sign in. Starts with one reader, so that the app can be looked at from inside at once. */
export class Accounts {
  private readonly accounts = new Map<string, Account>()

  constructor() {
    this.add({
      email: 'reader@varnel.example',
      password: 'paper-and-ink',
      displayName: '林晚',
      defaultLocale: 'zh-Hans',
      nativeLocale: 'zh-Hans',
      ageBand: 'adult',
    })
  }

  add(account: NewAccount): Account {
    const userId = `user-${this.accounts.size + 1}`
    const added = { ...account, userId, accountName: account.email.replace(/@.*/, '') }
    this.accounts.set(userId, added)
    return added
  }

  byId = (userId: string): Account | null => this.accounts.get(userId) ?? null

  /** By e-mail address or account name. */
  byIdentifier(identifier: string): Account | null {
    const wanted = identifier.trim().toLowerCase()
    return [...this.accounts.values()].find(({ email, accountName }) => [email, accountName].includes(wanted)) ?? null
  }
}
