import { useSignal } from '@preact/signals'
import { VarnelProfileEditPageText } from '../../text/groups/account/profile-edit-text'
import { useText } from '../../text/use-text'
import { VarnelOptionList } from '../../ui/controls/varnel-option-list'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelInput } from '../../ui/input/varnel-input'
import { usePickOnce } from '../../ui/sheets/use-pick-once'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { ProfileOptionCatalog } from './profile-option-catalog'
import styles from './profile-search-picker-sheet.module.css'

export const ProfileSearchPickerSheet = {
  /** Lets the reader look up a region and choose it; returns its code. `selected` is empty while none is chosen. */
  show: (selected: string) =>
    VarnelSheet.show<string>(({ close }) => <PickerBody selected={selected} onPick={close} />, {
      height: 'calc(100dvh - var(--safe-top) - 56px)',
    }),
}

interface PickerBodyProps {
  readonly selected: string
  readonly onPick: (code: string) => void
}

function PickerBody({ selected, onPick }: PickerBodyProps) {
  const text = useText(VarnelProfileEditPageText)
  const search = useSignal('')
  const { chosen, pick } = usePickOnce(selected, onPick)
  const wanted = search.value.trim().toLowerCase()
  // The label ends with the code.
  const found = ProfileOptionCatalog.regions.filter(({ label }) => label.toLowerCase().includes(wanted))
  return (
    <div class={styles.body}>
      <VarnelSheetHeader title={text.picker('regionTitle')} />
      <VarnelInput
        text={search}
        hint={text.picker('regionSearchHint')}
        autocorrect={false}
        textInputAction="search"
        leading={<VarnelIcon name="search" size={18} />}
        data-key="region-search"
      />
      {found.length === 0 ? (
        <p class={styles.empty}>{text.picker('regionEmpty')}</p>
      ) : (
        <VarnelOptionList
          // Another search begins at its top, or at what is chosen.
          key={wanted}
          options={found.map(({ code, label }) => ({ label, value: code }))}
          selected={chosen}
          onSelected={pick}
        />
      )}
    </div>
  )
}
