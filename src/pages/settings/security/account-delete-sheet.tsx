import type { AuthIdentityBinding } from '../../../api/auth/auth-user'
import { CheckRow } from '../../../common/legal/check-row'
import { SendingNote } from '../../../common/sending/sending-note'
import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { LegalText } from '../../../text/groups/account/legal-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { AccountDeletion, deletionPhrase } from './account-deletion'
import { vouchingProviders } from './second-proof'
import styles from './security-sheet.module.css'
import { SetPasswordFirst } from './set-password-first'

/** Who can't prove to be the owner by anything but a password sets one first. */
export function showAccountDeletion(
  bindings: readonly AuthIdentityBinding[],
  hasNoPassword: boolean,
): Promise<'deleted' | 'setPassword' | undefined> {
  const deletion = new AccountDeletion(vouchingProviders(bindings))
  const needsPassword = hasNoPassword && deletion.providers.length === 0
  return VarnelSheet.show<'deleted' | 'setPassword'>(
    ({ close }) => {
      const text = useText(VarnelAccountSecurityPageText)
      return (
        <div class={styles.sheet}>
          <VarnelSheetHeader title={text.deleteTitle} />
          <p class={styles.message}>{text.deleteWarning}</p>
          {needsPassword ? (
            <SetPasswordFirst onSet={() => close('setPassword')} />
          ) : (
            <DeletionForm deletion={deletion} mayTypePassword={!hasNoPassword} onDeleted={() => close('deleted')} />
          )}
          <VarnelButton
            label={text.cancel}
            variant="bordered"
            size="large"
            onPressed={deletion.isBusy.value ? undefined : () => close()}
          />
        </div>
      )
    },
    { controller: deletion, locked: deletion.isBusy, padding: '32px 20px 20px' },
  )
}

interface DeletionFormProps {
  readonly deletion: AccountDeletion
  readonly mayTypePassword: boolean
  readonly onDeleted: () => void
}

function DeletionForm({ deletion, mayTypePassword, onDeleted }: DeletionFormProps) {
  const text = useText(VarnelAccountSecurityPageText)
  const legal = useText(LegalText)
  const chosen = deletion.provider.value
  const isBusy = deletion.isBusy.value
  const submit = async () => {
    if (await deletion.run()) onDeleted()
  }
  return (
    <>
      {deletion.providers.map((provider) => (
        <CheckRow
          key={provider}
          label={provider === 'apple' ? legal.appleReauth : legal.googleReauth}
          value={provider === chosen}
          onChanged={
            isBusy || !(mayTypePassword || provider !== chosen)
              ? undefined
              : (isOn) => deletion.choose(isOn ? provider : null)
          }
          data-key={`delete-with-${provider}`}
        />
      ))}
      {chosen === null && (
        <VarnelInput
          text={deletion.password}
          label={text.deletePasswordLabel}
          hint={text.deletePasswordHint}
          obscureText
          autofill="current-password"
          textInputAction="next"
          enabled={!isBusy}
          data-key="delete-password"
        />
      )}
      <VarnelInput
        text={deletion.confirmation}
        label={text.deleteConfirmationLabel}
        hint={deletionPhrase}
        autocorrect={false}
        textInputAction="done"
        enabled={!isBusy}
        data-key="delete-confirmation"
      />
      <SendingNote sending={deletion.sending} />
      <VarnelButton
        label={isBusy ? text.deleting : text.deleteConfirm}
        variant="danger"
        size="large"
        loading={isBusy}
        onPressed={deletion.canDelete.value ? () => void submit() : undefined}
        data-key="delete-submit"
      />
    </>
  )
}
