import { VarnelGuestGateText } from '../../text/groups/components/guest-gate-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import type { VarnelIconName } from '../../ui/icons/varnel-icon'
import { VarnelEmptyState } from '../../ui/states/varnel-empty-state'
import { openSignIn } from './guest-gate'
import styles from './guest-sign-in-prompt.module.css'

export type GuestSignInPromptKind = 'create' | 'profileTab' | 'shelfTab'

const icons: Readonly<Record<GuestSignInPromptKind, VarnelIconName>> = {
  create: 'noteEdit',
  profileTab: 'user',
  shelfTab: 'library',
}

/** Takes the place of a tab that only readers with an account have. */
export function GuestSignInPrompt({ kind }: { readonly kind: GuestSignInPromptKind }) {
  const text = useText(VarnelGuestGateText)
  return (
    <div class={styles.prompt}>
      <VarnelEmptyState message={text.sceneTitle(kind)} icon={icons[kind]} description={text.sceneMessage(kind)} />
      <VarnelButton label={text.signIn} size="large" onPressed={() => openSignIn()} data-key={`sign-in:${kind}`} />
    </div>
  )
}
