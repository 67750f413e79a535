import { find } from '../../core/registry'
import { VarnelProfileEditPageText } from '../../text/groups/account/profile-edit-text'
import { i18nService } from '../../text/i18n-service'
import { VarnelLocaleTag } from '../../text/locale-tag'
import { textNow } from '../../text/use-text'

export interface RegionOption {
  /** Two capital letters, as in ISO 3166-1. */
  readonly code: string
  readonly label: string
}

const codes = `
  AD AE AF AG AI AL AM AO AQ AR AS AT AU AW AX AZ BA BB BD BE BF BG BH BI BJ BL BM BN BO BQ BR BS BT BV BW BY BZ
  CA CC CD CF CG CH CI CK CL CM CN CO CR CU CV CW CX CY CZ DE DJ DK DM DO DZ EC EE EG EH ER ES ET FI FJ FK FM FO FR
  GA GB GD GE GF GG GH GI GL GM GN GP GQ GR GS GT GU GW GY HK HM HN HR HT HU ID IE IL IM IN IO IQ IR IS IT JE JM JO JP
  KE KG KH KI KM KN KP KR KW KY KZ LA LB LC LI LK LR LS LT LU LV LY MA MC MD ME MF MG MH MK ML MM MN MO MP MQ MR MS MT
  MU MV MW MX MY MZ NA NC NE NF NG NI NL NO NP NR NU NZ OM PA PE PF PG PH PK PL PM PN PR PS PT PW PY QA RE RO RS RU RW
  SA SB SC SD SE SG SH SI SJ SK SL SM SN SO SR SS ST SV SX SY SZ TC TD TF TG TH TJ TK TL TM TN TO TR TT TV TW TZ
  UA UG UM US UY UZ VA VC VE VG VI VN VU WF WS YE YT ZA ZM ZW
`
  .trim()
  .split(/\s+/)

const regions = new Map<string, readonly RegionOption[]>()

/** The regions that a reader may live or pay in, named in the language of the interface and in the order of their names. */
export const ProfileOptionCatalog = {
  /** Also says it anew to a component when the language changes. */
  get regions(): readonly RegionOption[] {
    return ProfileOptionCatalog.regionsFor(find(i18nService).localeTag.value)
  },

  regionsFor(localeTag: string): readonly RegionOption[] {
    const known = regions.get(localeTag)
    if (known) return known
    const locale = VarnelLocaleTag.toLocale(VarnelLocaleTag.parse(localeTag))
    const names = new Intl.DisplayNames(locale, { type: 'region' })
    const { compare } = new Intl.Collator(locale)
    const text = textNow(VarnelProfileEditPageText)
    const named = codes
      .map((code) => ({ code, label: text.regionOption({ name: names.of(code) ?? code, code }) }))
      .sort((one, other) => compare(one.label, other.label))
    regions.set(localeTag, named)
    return named
  },

  /** The code itself for one that isn't in the list. */
  regionLabel: (code: string): string =>
    ProfileOptionCatalog.regions.find((region) => region.code === code)?.label ?? code,
}
