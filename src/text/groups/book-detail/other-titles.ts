import { VarnelFormat } from '../../format'
import { VarnelFormatText } from '../../format-text'
import type { VarnelBookDetailPageText } from './book-detail-text'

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
