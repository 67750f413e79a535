import { choice } from '../../choice'
import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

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
  pickerPart: at('pickers', choice(['day', 'month', 'year'], { of: format('value') })),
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
  /** A gender we have no word for shows as the profile has it. */
  genderLabel(known: 'female' | 'male' | 'nonBinary' | 'preferNotToSay' | null, stored: string): string {
    return known ? this.gender(known) : stored.trim() || this.notSet
  }
}
