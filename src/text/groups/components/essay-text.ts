import { compact } from '../../placeholders'
import { counted, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** An essay's card, and the row of actions under it. */
export class VarnelEssayComponentText extends texts('components.essay', {
  kindLabel: plain,
  cardSemanticLabel: format('author', 'title'),
  topic: format('name'),
  edited: plain,
  like: plain,
  liked: plain,
  comment: plain,
  /** To keep an essay for later. */
  favorite: plain,
  favorited: plain,
  share: plain,
  actionWithCount: format('label', compact('count')),
  imageCount: counted('count'),
  imagePosition: format('index', 'total'),
  imagePositionSemanticLabel: format('index', 'total'),
  imageSemanticLabel: plain,
}) {}
