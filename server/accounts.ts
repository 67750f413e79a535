import { idOf } from './library/ids'

export interface AgeBand {
  readonly status: string
  readonly source: string | null
  readonly question_pending: boolean
  readonly self_change_allowed_to: readonly string[]
}

/** An address or another service's account, by which somebody can sign in besides the account's name. */
export interface Identity {
  readonly id: string
  /** "email", or the name of who vouches for it. */
  readonly provider: string
  readonly address: string
  readonly createdAt: Date
}

export interface Account {
  readonly userId: string
  readonly accountName: string
  readonly email: string
  /** Empty for accounts that were opened with Google or Apple. */
  readonly password: string
  readonly displayName: string
  readonly defaultLocale: string
  readonly nativeLocale: string
  readonly ageBand: AgeBand
  readonly identities: readonly Identity[]
}

type NewAccount = Omit<Account, 'userId' | 'accountName' | 'identities' | 'ageBand'> & {
  readonly userId?: string
  readonly ageBand: string
  readonly provider?: string
}

/**
 * What the server keeps of the reader's answer. They can change it to a younger age by themselves, but not to an older
 * one.
 */
export const declaredAge = (status: string): AgeBand => ({
  status,
  source: status === 'unknown' ? null : 'self_declared',
  question_pending: status === 'unknown',
  self_change_allowed_to: { adult: ['teen_16_17', 'under_16'], teen_16_17: ['under_16'] }[status] ?? [],
})

export const newIdentity = (provider: string, address: string): Identity => ({
  id: crypto.randomUUID(),
  provider,
  address,
  createdAt: new Date(),
})

/**
 * The accounts that exist from the start, by what stands before "@varnel.example" in their address. All but one belong
 * to people of the library.
 */
const starting = {
  reader: { person: 'lin-wan', displayName: '林晚', ageBand: 'adult' },
  /** Has done nothing yet. */
  empty: { person: 'newcomer', displayName: '新来的读者', ageBand: 'adult' },
  minor: { person: 'he-xiaoyu', displayName: '何小鱼', ageBand: 'teen_16_17' },
  /** May not spend its coins. */
  frozen: { person: 'zhou-buyi', displayName: '周不疑', ageBand: 'adult' },
} as const

/** Who can sign in. */
export class Accounts {
  private readonly accounts = new Map<string, Account>()

  constructor() {
    for (const [name, { person, displayName, ageBand }] of Object.entries(starting)) {
      this.add({
        userId: idOf('person', person),
        email: `${name}@varnel.example`,
        password: 'paper-and-ink',
        displayName,
        defaultLocale: 'zh-Hans',
        nativeLocale: 'zh-Hans',
        ageBand,
      })
    }
  }

  add({ userId = crypto.randomUUID(), ageBand, provider = 'email', ...account }: NewAccount): Account {
    const added = {
      ...account,
      userId,
      accountName: this.freeName(account.email.replace(/@.*/, '')),
      ageBand: declaredAge(ageBand),
      identities: [newIdentity(provider, account.email)],
    }
    this.accounts.set(userId, added)
    return added
  }

  change(userId: string, changes: Partial<Account>): Account {
    const changed = { ...this.accounts.get(userId)!, ...changes }
    this.accounts.set(userId, changed)
    return changed
  }

  remove(userId: string): void {
    this.accounts.delete(userId)
  }

  all = (): readonly Account[] => [...this.accounts.values()]

  byId = (userId: string): Account | null => this.accounts.get(userId) ?? null

  /** By account name, or by any address that belongs to the account. */
  byIdentifier(identifier: string): Account | null {
    const wanted = identifier.trim().toLowerCase()
    const isWanted = ({ accountName, identities }: Account) =>
      accountName === wanted || identities.some(({ address }) => address === wanted)
    return [...this.accounts.values()].find(isWanted) ?? null
  }

  private freeName(wanted: string, number = 1): string {
    const name = number === 1 ? wanted : `${wanted}${number}`
    return this.byIdentifier(name) ? this.freeName(wanted, number + 1) : name
  }
}
