import type { StackEntry } from '../../navigation/stack-entry'
import { PersonalLibraryReaderArgs } from '../route-arguments/personal-library-reader-args'

const guestRoutes: ReadonlySet<string> = new Set([
  '/splash',
  '/login',
  '/login/password-recovery',
  '/',
  '/home',
  '/explore',
  '/home/search',
  '/book-detail',
  '/book-detail/reviews',
  '/reader',
  '/booklist-detail',
  '/discussion-detail',
  '/user-home',
  '/essay-detail',
  '/essay-detail/topic',
  '/explore/work-list',
  '/explore/rankings',
  '/explore/booklists',
  '/profile/settings/language',
])

/** What a visitor without an account may open. */
export const GuestRoutes = {
  allows: (name: string | null): boolean => name !== null && guestRoutes.has(name),

  /** A reader's own books are never open to a guest, not even in the common reader. */
  allowsPage: (entry: Pick<StackEntry, 'name' | 'input'>): boolean =>
    guestRoutes.has(entry.name) && !(entry.input.arguments instanceof PersonalLibraryReaderArgs),
}
