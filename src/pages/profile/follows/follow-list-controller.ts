import { signal } from '@preact/signals'
import { type ReaderUserListItem, readerUserApi } from '../../../api/users/reader-user-api'
import { PagedList } from '../../../common/lists/paged-list'
import type { FollowListArgs } from '../../../common/route-arguments/people-routes'
import { followSession } from '../../../common/users/follow-session'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'

/** After the last letter, in milliseconds. */
const typingPause = 350

/** Whom somebody follows, or who follows them. */
export class FollowListController extends PageController {
  private readonly api = find(readerUserApi)
  private readonly query = signal('')
  private readonly loads = this.latest(() => this.query.value)
  private readonly follows = find(followSession)
  private typing: ReturnType<typeof setTimeout> | undefined
  readonly searchText = signal('')
  readonly users

  constructor(readonly args: FollowListArgs) {
    super()
    const { userId, kind } = args
    this.users = new PagedList(
      this.loads,
      (cursor) => this.api[kind](userId, { cursor, q: this.query.peek() }),
      (user) => user.userId,
    )
    this.onClose(() => clearTimeout(this.typing))
  }

  get isSearching(): boolean {
    return this.query.value !== ''
  }

  /** Waits until the reader has typed a word; an emptied field shows everybody at once. */
  search = (text: string): void => {
    clearTimeout(this.typing)
    if (text === '') void this.apply('')
    else this.typing = setTimeout(() => void this.apply(text.trim()), typingPause)
  }

  isFollowing = ({ userId, following }: ReaderUserListItem): boolean => this.follows.isFollowing(userId, following)

  toggleFollow = ({ userId, following }: ReaderUserListItem): void => void this.follows.toggle(userId, following)

  /** Those found before stay until the answer is there, but don't stand for a search that failed. */
  private async apply(query: string): Promise<void> {
    if (query === this.query.peek()) return
    this.query.value = query
    await this.users.load()
    if (query === this.query.peek() && this.loads.failure.peek()) this.users.clear()
  }
}
