import { choice } from '../../choice'
import { VarnelFormatText } from '../../format-text'
import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export type BirthDatePart = 'year' | 'month' | 'day'

const parts: Readonly<Record<string, BirthDatePart>> = { y: 'year', m: 'month', d: 'day' }

/** The columns of the birth-date picker in the order in which the language writes a date ("dmy"). */
export function birthDateColumns(dateOrder: string): readonly BirthDatePart[] {
  const letters = dateOrder.trim().toLowerCase()
  const isOrder = [...letters].sort().join('') === 'dmy'
  return [...(isOrder ? letters : 'ymd')].map((letter) => parts[letter]!)
}

export class VarnelProfileEditPageText extends texts('pages.profileProfileEdit', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  languagesLoadFailed: plain,
  avatarAction: plain,
  avatarSemanticLabel: plain,
  avatarUploadFailed: plain,
  displayNameLabel: plain,
  displayNameHint: plain,
  displayNameRequired: plain,
  bioLabel: plain,
  bioHint: plain,
  section: at('sections.profile'),
  profileField: at('profileFields', choice(['region', 'birthDate', 'gender'])),
  notSet: plain,
  gender: at('genders', choice(['female', 'male', 'nonBinary', 'preferNotToSay'])),
  picker: at(
    'pickers',
    choice(['genderTitle', 'birthDateTitle', 'confirm', 'regionTitle', 'regionSearchHint', 'regionEmpty']),
  ),
  pickedNumber: at('pickers', choice(['day', 'year'], { of: format('value') })),
  regionOption: at('pickers.regionOption', format('name', 'code')),
  /** Not a label: the letters y, m and d in the order in which the language writes a date. */
  dateOrder: at('pickers.dateOrder'),
  useCurrentLocation: at('location.title'),
  locationDescription: at('location.description'),
  locating: at('location.locating'),
  locationFailure: at(
    'location',
    choice(['permissionDenied', 'permissionDeniedForever', 'serviceDisabled', 'unavailable']),
  ),
  save: plain,
  saving: plain,
  saved: plain,
  submitted: plain,
  saveFailed: plain,
  pendingTitle: plain,
  pendingBody: plain,
  rejectedTitle: plain,
  /** Asks before a change that is still being checked is replaced. */
  overwritePending: choice(['title', 'body', 'confirm', 'cancel']),
}) {
  /** A row of the birth-date picker; a month shows its name. */
  pickerPart(part: BirthDatePart, { value }: { value: number }): string {
    return part === 'month' ? new VarnelFormatText(this.catalog).monthName(value) : this.pickedNumber(part, { value })
  }

  /** A gender we have no word for shows as the profile has it. */
  genderLabel(known: 'female' | 'male' | 'nonBinary' | 'preferNotToSay' | null, stored: string): string {
    return known ? this.gender(known) : stored.trim() || this.notSet
  }
}
