import { signal } from '@preact/signals'
import { authApi } from '../../../api/auth/auth-api'
import { Sending } from '../../../common/sending/sending'
import { SendingNote } from '../../../common/sending/sending-note'
import { find } from '../../../core/registry'
import { untilGone } from '../../../net/sent'
import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import styles from './security-sheet.module.css'
import { SetPasswordFirst } from './set-password-first'

type End = 'unlinked' | 'setPassword'

/** Takes a way to sign in from the account, for the owner who knows its password. */
export function showUnlinking(identityId: string, hasNoPassword: boolean): Promise<End | undefined> {
  const password = signal('')
  const unlinking = new Sending('AccountSecurityController', {
    send: (currentPassword: string) => untilGone(() => find(authApi).unlinkIdentity(identityId, currentPassword))(),
    failed: () => textNow(VarnelAccountSecurityPageText).unlinkFailed,
  })
  const unlink = async (): Promise<boolean> => {
    if (password.peek() === '') {
      unlinking.error.value = () => textNow(VarnelAccountSecurityPageText).unlinkPasswordRequired
      return false
    }
    const sent = await unlinking.run(password.peek())
    if (sent?.end === 'refused') password.value = ''
    return sent?.end === 'done'
  }

  return VarnelSheet.show<End>(
    ({ close }) => {
      const text = useText(VarnelAccountSecurityPageText)
      const isBusy = unlinking.isBusy.value
      const submit = async () => {
        if (await unlink()) close('unlinked')
      }
      return (
        <div class={styles.sheet}>
          <VarnelSheetHeader title={text.unlinkConfirmTitle} />
          <p class={styles.message}>{text.unlinkConfirmMessage}</p>
          {hasNoPassword ? (
            <SetPasswordFirst onSet={() => close('setPassword')} />
          ) : (
            <>
              <VarnelInput
                text={password}
                label={text.unlinkPasswordLabel}
                hint={text.unlinkPasswordHint}
                obscureText
                autofill="current-password"
                textInputAction="done"
                enabled={!isBusy}
                onChanged={() => {
                  unlinking.error.value = null
                }}
                onSubmitted={submit}
                data-key="unlink-password"
              />
              <SendingNote sending={unlinking} />
              <VarnelButton
                label={isBusy ? text.unlinking : text.unlinkConfirm}
                variant="danger"
                size="large"
                loading={isBusy}
                onPressed={() => void submit()}
                data-key="unlink-submit"
              />
            </>
          )}
          <VarnelButton
            label={text.cancel}
            variant="bordered"
            size="large"
            onPressed={isBusy ? undefined : () => close()}
          />
        </div>
      )
    },
    { locked: unlinking.isBusy, padding: '32px 20px 20px' },
  )
}
