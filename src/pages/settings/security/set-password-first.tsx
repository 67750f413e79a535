import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { VarnelBindIdentityPageText } from '../../../text/groups/account/bind-identity-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import styles from './security-sheet.module.css'

/** Stands where somebody would type their password who has none. */
export const SetPasswordFirst = ({ onSet }: { readonly onSet: () => void }) => (
  <>
    <p class={styles.message}>{useText(VarnelBindIdentityPageText).reauthUnavailable}</p>
    <VarnelButton
      label={useText(VarnelAccountSecurityPageText).setPasswordTitle}
      size="large"
      onPressed={onSet}
      data-key="set-password-first"
    />
  </>
)
