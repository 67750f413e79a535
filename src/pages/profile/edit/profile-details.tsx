import { ProfileGender } from '../../../api/profile/user-profile'
import { ProfileOptionCatalog } from '../../../common/regions/profile-option-catalog'
import { ProfileSearchPickerSheet } from '../../../common/regions/profile-search-picker-sheet'
import type { PageProps } from '../../../navigation/route'
import { VarnelProfileEditPageText } from '../../../text/groups/account/profile-edit-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { pickBirthDate } from './profile-date-picker-sheet'
import type { ProfileEditController } from './profile-edit-controller'
import styles from './profile-edit-page.module.css'

const genders = ['female', 'male', 'nonBinary', 'preferNotToSay'] as const

/** What the reader may tell of themselves besides; nobody looks at it first. */
export function ProfileDetails({ controller }: PageProps<ProfileEditController>) {
  const text = useText(VarnelProfileEditPageText)
  const { draft, isLocating, placeTrouble } = controller
  const enabled = !controller.isBusy.value
  const region = draft.regionCode.value
  const gender = genders.find((name) => ProfileGender[name] === draft.gender.value) ?? null
  return (
    <div>
      <VarnelSettingGroup title={text.section}>
        <VarnelSettingRow
          title={text.profileField('region')}
          value={region ? ProfileOptionCatalog.regionLabel(region) : text.notSet}
          enabled={enabled}
          onTap={async () => {
            const chosen = await ProfileSearchPickerSheet.show(region)
            if (!chosen) return
            draft.regionCode.value = chosen
            placeTrouble.value = null
          }}
          data-key="profile-region"
        />
        <VarnelSettingRow
          title={isLocating.value ? text.locating : text.useCurrentLocation}
          subtitle={text.locationDescription}
          minHeight={72}
          enabled={enabled && !isLocating.value}
          onTap={() => void controller.useCurrentLocation()}
          data-key="profile-use-location"
        />
        <VarnelSettingRow
          title={text.profileField('birthDate')}
          value={draft.birthDate.value ? dayText(draft.birthDate.value) : text.notSet}
          enabled={enabled}
          onTap={async () => {
            draft.birthDate.value = (await pickBirthDate(draft.birthDate.peek())) ?? draft.birthDate.peek()
          }}
          data-key="profile-birth-date"
        />
        <VarnelSettingRow
          title={text.profileField('gender')}
          value={text.genderLabel(gender, controller.profile.value?.genderText ?? '')}
          enabled={enabled}
          onTap={async () => {
            draft.gender.value = (await pickGender(draft.gender.peek())) ?? draft.gender.peek()
          }}
          data-key="profile-gender"
        />
      </VarnelSettingGroup>
      {placeTrouble.value && (
        <p class={styles.error} role="alert">
          {text.locationFailure(placeTrouble.value)}
        </p>
      )}
    </div>
  )
}

function pickGender(selected: ProfileGender): Promise<ProfileGender | undefined> {
  const text = textNow(VarnelProfileEditPageText)
  const options = genders.map((name) => ({ label: text.gender(name), value: ProfileGender[name] }))
  return VarnelSheet.options<ProfileGender>({ title: text.picker('genderTitle'), options, selected: selected || null })
}

const twoDigits = (value: number) => String(value).padStart(2, '0')
const dayText = (day: Date) => [day.getFullYear(), twoDigits(day.getMonth() + 1), twoDigits(day.getDate())].join('-')
