import { plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelBookDetailEditionText extends texts('pages.bookDetail.edition', {
  title: plain,
  expandSemanticLabel: plain,
  collapseSemanticLabel: plain,
  firstPublication: plain,
  collectionTitle: plain,
  editionNote: plain,
  licenseNote: plain,
}) {}
