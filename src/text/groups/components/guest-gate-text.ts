import { choice } from '../../choice'
import { at, plain } from '../../text-kinds'
import { texts } from '../../texts'

const guestScenes = [
  'bookWish',
  'bookshelf',
  'collection',
  'comment',
  'explain',
  'follow',
  'like',
  'notes',
  'notifications',
  'report',
  'retranslate',
  'create',
  'profileTab',
  'shelfTab',
] as const

/** Invites a guest to sign in, naming what they were about to do or the tab they are on. */
export class VarnelGuestGateText extends texts('components.guestGate', {
  sceneTitle: at('scenes.*.title', choice(guestScenes)),
  sceneMessage: at('scenes.*.message', choice(guestScenes)),
  signIn: plain,
  browseFirst: plain,
  sessionExpired: plain,
}) {}
