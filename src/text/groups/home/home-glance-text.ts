import { format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** The grid for looking over many books quickly. */
export class VarnelHomeGlanceText extends texts('pages.home.glance', {
  loadFailed: plain,
  retry: plain,
  empty: plain,
  viewed: plain,
  cardSemanticLabel: format('title', 'author'),
  booklistMeta: plural('count', 'curator'),
  addToBookshelfSemanticLabel: format('title'),
  removeFromBookshelfSemanticLabel: format('title'),
}) {}
