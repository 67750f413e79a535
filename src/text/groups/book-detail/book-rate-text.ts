import { fixed } from '../../placeholders'
import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Rating a book and saying why. */
export class VarnelBookRatePageText extends texts('pages.bookRate', {
  title: plain,
  editTitle: plain,
  starSemanticLabel: format('star'),
  reviewHint: plain,
  counter: format('current', fixed('max', 5000)),
  publish: plain,
  save: plain,
  cancel: plain,
}) {}
