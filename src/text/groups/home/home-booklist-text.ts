import { compact } from '../../placeholders'
import { format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** A booklist's card in the home feed. */
export class VarnelHomeBooklistText extends texts('pages.home.booklist', {
  kindLabel: plain,
  defaultTagLabel: plain,
  openSemanticLabel: format('title'),
  coverSemanticLabel: format('title'),
  /** Why the curator recommends this list. */
  tabRecommend: plain,
  tabCatalog: plain,
  tabDiscussion: plain,
  bookCount: plural('count'),
  moreBooks: plural('count'),
  subscriberCount: plural(compact('count')),
  enterReading: plain,
  subscribe: plain,
  subscribed: plain,
  dismiss: plain,
  discussionEmptyTitle: plain,
  discussionEmptyHint: plain,
  startDiscussion: plain,
  enterDiscussion: plural('count'),
}) {}
