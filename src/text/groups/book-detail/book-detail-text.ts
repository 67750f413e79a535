import { VarnelFormat } from '../../format'
import { VarnelFormatText } from '../../format-text'
import { format, group, plain } from '../../text-kinds'
import { texts } from '../../texts'
import { VarnelBookAttributionText } from './book-attribution-text'

export class VarnelBookDetailEditionText extends texts('pages.bookDetail.edition', {
  title: plain,
  expandSemanticLabel: plain,
  collapseSemanticLabel: plain,
  firstPublication: plain,
  collectionTitle: plain,
  editionNote: plain,
  licenseNote: plain,
}) {}

export class VarnelBookDetailPageText extends texts('pages.bookDetail', {
  attribution: group(VarnelBookAttributionText),
  edition: group(VarnelBookDetailEditionText),
  title: plain,
  back: plain,
  alsoKnownAs: format('titles'),
  endorsementSignature: format('name'),
}) {}

interface Titles {
  readonly shown: string
  readonly original: string
  readonly alternate: readonly string[]
}

/** The names a work also goes by, without those that the page shows already; null when none is left. */
export function otherTitles(text: VarnelBookDetailPageText, { shown, original, alternate }: Titles): string | null {
  const known = ['', VarnelFormat.bareTitle(shown), original.trim()]
  const others = alternate.map(VarnelFormat.bareTitle).filter((title) => !known.includes(title))
  if (others.length === 0) return null
  return text.alsoKnownAs({ titles: others.join(new VarnelFormatText(text.catalog).listSeparator) })
}
