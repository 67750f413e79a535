import { VarnelGuestGateText } from '../../text/groups/components/guest-gate-text'
import { useText } from '../../text/use-text'
import type { SceneDrawingName } from '../../ui/drawings/scene-drawing'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { openSignIn } from './guest-gate'

export type GuestSignInPromptKind = 'create' | 'notes' | 'profileTab' | 'shelfTab'

const drawings: Readonly<Record<GuestSignInPromptKind, SceneDrawingName>> = {
  create: 'quill',
  notes: 'quill',
  profileTab: 'lamp',
  shelfTab: 'shelf',
}

interface GuestSignInPromptProps {
  readonly kind: GuestSignInPromptKind
  /** For the inside of a panel. */
  readonly compact?: boolean
}

/** Takes the place of what only readers with an account have. */
export function GuestSignInPrompt({ kind, compact }: GuestSignInPromptProps) {
  const text = useText(VarnelGuestGateText)
  return (
    <VarnelPageState
      compact={compact}
      drawing={drawings[kind]}
      title={text.sceneTitle(kind)}
      message={text.sceneMessage(kind)}
      action={{ label: text.signIn, onPress: () => openSignIn(), 'data-key': `sign-in:${kind}` }}
    />
  )
}
