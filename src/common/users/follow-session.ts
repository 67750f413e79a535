import { type ReaderUserProfile, readerUserApi } from '../../api/users/reader-user-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { find, service } from '../../core/registry'
import { KeptChoices } from '../sending/kept-choices'

/** Whom the reader follows, the same on every page that shows somebody. Lives as long as the app. */
export class FollowSession {
  private readonly api = find(readerUserApi)
  private readonly choices = new KeptChoices(
    'follows',
    'FollowSession',
    'following was not saved',
    (userId, isWanted) => ({
      save: () => this.api.setFollowing(userId, isWanted),
      read: async () => (await this.api.profile(userId).ask()).following,
    }),
  )

  constructor() {
    registerAccountReset({ order: AccountResetOrder.followSession, name: 'follows', reset: () => this.choices.reset() })
  }

  /** `fallback` is what the page's own answer says. */
  isFollowing = (userId: string, fallback: boolean): boolean => this.choices.isOn(userId, fallback)

  isPending = (userId: string): boolean => this.choices.isPending(userId)

  /** Why the reader's latest choice came to nothing. */
  get refusal() {
    return this.choices.refusal
  }

  /** The server's count with the reader's own change in it. */
  followerCount = (userId: string, count: number, fallback: boolean): number =>
    this.choices.count(userId, count, fallback)

  /** A profile that the server has just told. */
  learn = ({ userId, following }: Pick<ReaderUserProfile, 'userId' | 'following'>): void =>
    this.choices.learn((id) => (id === userId ? following : null))

  /** False when the server refused it: what was before has come back. */
  toggle = (userId: string, fallback: boolean): Promise<boolean> =>
    this.choices.choose(userId, !this.isFollowing(userId, fallback))
}

export const followSession = service('FollowSession', () => new FollowSession())
