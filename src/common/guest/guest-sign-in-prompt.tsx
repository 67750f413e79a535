import { VarnelGuestGateText } from '../../text/groups/components/guest-gate-text'
import { useText } from '../../text/use-text'
import type { SceneDrawingName } from '../../ui/drawings/scene-drawing'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { openSignIn } from './guest-gate'

export type GuestSignInPromptKind = 'create' | 'profileTab' | 'shelfTab'

const drawings: Readonly<Record<GuestSignInPromptKind, SceneDrawingName>> = {
  create: 'quill',
  profileTab: 'lamp',
  shelfTab: 'shelf',
}

/** Takes the place of a tab that only readers with an account have. */
export function GuestSignInPrompt({ kind }: { readonly kind: GuestSignInPromptKind }) {
  const text = useText(VarnelGuestGateText)
  return (
    <VarnelPageState
      drawing={drawings[kind]}
      title={text.sceneTitle(kind)}
      message={text.sceneMessage(kind)}
      action={{ label: text.signIn, onPress: () => openSignIn(), 'data-key': `sign-in:${kind}` }}
    />
  )
}
