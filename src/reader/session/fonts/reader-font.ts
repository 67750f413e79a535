import { BaseAddress } from '../../../core/environment-address'
import { isJsonObject } from '../../../core/json'
import { parseStoredJson } from '../../../core/storage/stored-json'
import { VarnelLocaleTag } from '../../../text/locale-tag'

/** A typeface that readers can fetch, keep on the device and read in. */
export interface ReaderFont {
  readonly id: string
  readonly name: string
  /** What it has letters for: "zh", "zhHant" or a whole language tag. */
  readonly languages: readonly string[]
  readonly url: string
  readonly sha256: string
  readonly bytes: number
}

/** Offered before all others, wherever their host has them. */
const alwaysOffered = [
  { id: 'lxgw-wenkai', name: '霞鹜文楷', languages: ['zh'], bytes: 25_928_940 },
  {
    id: 'literata',
    name: 'Literata',
    languages: 'en es fr de it pt nl pl sv tr id ms vi ru uk el'.split(' '),
    bytes: 955_132,
  },
]

const largestFile = 32 * 1024 * 1024

/** Whether an address is a public one: nothing secret in it, nothing behind a "#". */
function isPublicAddress(text: string): boolean {
  const address = BaseAddress.parse(text)
  return address?.scheme === 'https' && Boolean(address.host) && !address.userInfo && address.fragment === null
}

const isFont = (value: unknown): value is ReaderFont =>
  isJsonObject(value) &&
  typeof value.id === 'string' &&
  /^[a-z0-9-]{1,40}$/.test(value.id) &&
  typeof value.name === 'string' &&
  value.name.trim() !== '' &&
  value.name.length <= 80 &&
  Array.isArray(value.languages) &&
  value.languages.length > 0 &&
  value.languages.every((language) => typeof language === 'string' && language.length <= 25) &&
  typeof value.url === 'string' &&
  isPublicAddress(value.url) &&
  typeof value.sha256 === 'string' &&
  /^[a-f0-9]{64}$/.test(value.sha256) &&
  Number.isInteger(value.bytes) &&
  Number(value.bytes) > 0 &&
  Number(value.bytes) <= largestFile

export const ReaderFont = {
  /** Another version of a file is another font. */
  keyOf: ({ id, sha256 }: ReaderFont): string => `${id}_${sha256}`,

  /** What styles call it. */
  familyOf: (font: ReaderFont): string => `VarnelReader_${ReaderFont.keyOf(font)}`,

  serves({ languages }: ReaderFont, localeTag: string | null): boolean {
    const tag = VarnelLocaleTag.parse(localeTag)
    const names = [tag.language, VarnelLocaleTag.languageNameKey(tag), tag.tag]
    return names.some((name) => languages.includes(name))
  },

  /** Null for what is no description of a font. */
  read(text: string | null): ReaderFont | null {
    const value = parseStoredJson(text)
    return isFont(value) ? pick(value) : null
  },

  /** The fonts of a catalogue, or null for one in which anything is wrong. All files lie on the catalogue's own host. */
  readCatalog(text: string | null, address: string): readonly ReaderFont[] | null {
    const catalog = parseStoredJson(text)
    if (!isJsonObject(catalog) || catalog.version !== 1 || !Array.isArray(catalog.fonts)) return null
    const fonts: readonly unknown[] = catalog.fonts
    if (fonts.length > 32 || !fonts.every(isFont)) return null
    const { origin } = new URL(address)
    const isWhole = fonts.every(({ url }) => new URL(url).origin === origin)
    return isWhole && new Set(fonts.map(({ id }) => id)).size === fonts.length ? fonts.map(pick) : null
  },

  /** Those that no list has to name. They lie beside it, in ID/DIGEST/font.ttf; without a digest there is none. */
  alwaysOffered: (
    catalogAddress: string,
    digests: Readonly<Record<string, string | undefined>>,
  ): readonly ReaderFont[] =>
    isPublicAddress(catalogAddress)
      ? alwaysOffered
          .map((font) => {
            const sha256 = digests[font.id] ?? ''
            return { ...font, sha256, url: new URL(`${font.id}/${sha256}/font.ttf`, catalogAddress).href }
          })
          .filter(isFont)
      : [],

  isPublicAddress,
}

const pick = ({ id, name, languages, url, sha256, bytes }: ReaderFont) => ({ id, name, languages, url, sha256, bytes })
