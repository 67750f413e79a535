import { requireAccount } from '../../common/guest/guest-gate'
import { navigator } from '../../navigation/navigator'

/** Leads on with a book that the reader has. */
export function openUpload(): void {
  if (requireAccount('bookWish')) void navigator.push('/create-center/publish-flow')
}
