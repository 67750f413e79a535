import { decimal } from './decimal'
import { VarnelLocaleTag } from './locale-tag'
import type { VarnelTextCatalog } from './text-catalog'

const tenThousandLanguages = ['zh', 'ja', 'ko']

/** A count as short as a card can carry it: 999, 1.2K, 3.4万. */
export function compactCount(catalog: VarnelTextCatalog, count: number): string {
  const inUnit = (unit: string, size: number) =>
    catalog.format(`format.count.${unit}`, {
      value: decimal(catalog.localeTag, count / size, 1, { isFixed: false }),
    })
  const { language } = VarnelLocaleTag.parse(catalog.localeTag)
  // Japanese has no short way to write less than ten thousand.
  if (count < (language === 'ja' ? 10_000 : 1000)) return String(count)
  if (tenThousandLanguages.includes(language))
    return count > 9999 ? inUnit('tenThousand', 10_000) : inUnit('thousand', 1000)
  return count > 999_999 ? inUnit('million', 1_000_000) : inUnit('thousand', 1000)
}
