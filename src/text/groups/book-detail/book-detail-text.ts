import { format, group, plain } from '../../text-kinds'
import { texts } from '../../texts'
import { VarnelBookAttributionText } from './book-attribution-text'
import { VarnelBookDetailEditionText } from './book-edition-text'

export class VarnelBookDetailPageText extends texts('pages.bookDetail', {
  attribution: group(VarnelBookAttributionText),
  edition: group(VarnelBookDetailEditionText),
  title: plain,
  back: plain,
  alsoKnownAs: format('titles'),
  endorsementSignature: format('name'),
}) {}
