import { keepKeyboard, keyboardInset, screenInsets } from '../../platform/screen'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { VarnelInlineError } from '../../text/inline-error'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelDivider } from '../../ui/layout/varnel-divider'
import type { DirectMessageChatController } from './chat-controller'
import styles from './chat-input-bar.module.css'
import { ChatNote } from './chat-message'

const drawerHeight = 180

interface Props {
  readonly chat: DirectMessageChatController
}

/** Where the reader writes, and what they can send besides words. */
export function ChatInputBar({ chat }: Props) {
  const text = useText(DirectMessageText)
  const { sending, isAwaitingReply, state } = chat
  const note = sending.note.value && VarnelInlineError.value(sending.note.value)
  // The list says so already.
  const isSaid = isAwaitingReply.value && note === text.awaitingReply
  return (
    <div class={styles.bar}>
      <div class={styles.note} role="status">
        {note && !isSaid && <ChatNote>{note}</ChatNote>}
      </div>
      <VarnelDivider />
      {state.value?.peer.deleted ? <p class={styles.gone}>{text.peerDeleted}</p> : <Composer chat={chat} />}
      <Drawer chat={chat} />
    </div>
  )
}

function Composer({ chat: { sending, outbox } }: Props) {
  const text = useText(DirectMessageText)
  const isBusy = sending.isBusy.value
  const hasText = outbox.draft.value.trim() !== ''
  return (
    <div class={styles.composer}>
      <div class={styles.field} onFocusCapture={sending.leaveDrawerToKeyboard}>
        <VarnelInput
          text={outbox.draft}
          hint={text.inputHint}
          maxLines={5}
          enabled={sending.isEnabled.value}
          sentences
          data-key="direct-message-input"
        />
      </div>
      {hasText || isBusy ? (
        // biome-ignore lint/a11y/noStaticElementInteractions: only keeps the focus where it is.
        <div onMouseDown={keepKeyboard}>
          <VarnelButton
            label={text.send}
            loading={isBusy}
            onPressed={hasText ? sending.sendText : undefined}
            data-key="direct-message-send"
          />
        </div>
      ) : (
        <VarnelButton
          leadingIcon="plus"
          variant="bordered"
          semanticLabel={text.moreActions}
          onPressed={sending.toggleDrawer}
          aria-expanded={sending.isDrawerOpen.value}
          data-key="direct-message-more-actions"
        />
      )}
    </div>
  )
}

/** Takes the room of the keyboard, and slides up where there is none. */
function Drawer({ chat: { sending, state } }: Props) {
  const text = useText(DirectMessageText)
  const isOpen = sending.isDrawerOpen.value
  const [keyboard, safe] = [keyboardInset.value, screenInsets.value.bottom]
  const height = Math.max(keyboard, safe, isOpen ? drawerHeight + safe : 0)
  const isAllowed = state.value?.canSendImages ?? false
  return (
    <div class={keyboard > 0 ? styles.drawer : `${styles.drawer} ${styles.sliding}`} style={{ height: `${height}px` }}>
      <div class={styles.panel} inert={!isOpen}>
        <VarnelDivider />
        <div class={styles.tiles}>
          <Tile
            icon="image"
            label={text.gallery}
            isAllowed={isAllowed}
            onTap={() => void sending.sendPicture(false)}
            data-key="direct-message-gallery"
          />
          <Tile
            icon="camera"
            label={text.camera}
            isAllowed={isAllowed}
            onTap={() => void sending.sendPicture(true)}
            data-key="direct-message-camera"
          />
        </div>
        {!isAllowed && <p class={styles.reason}>{text.imagesRequireReply}</p>}
      </div>
    </div>
  )
}

interface TileProps {
  readonly icon: 'image' | 'camera'
  readonly label: string
  /** A tap says why not, where it isn't. */
  readonly isAllowed: boolean
  readonly onTap: () => void
  readonly 'data-key': string
}

const Tile = ({ icon, label, isAllowed, ...press }: TileProps) => (
  <VarnelPressable {...press} class={styles.tile} aria-disabled={!isAllowed}>
    <span class={styles.icon}>
      <VarnelIcon name={icon} size={24} color="currentColor" />
    </span>
    {label}
  </VarnelPressable>
)
