import type { ComponentChildren } from 'preact'
import type { DirectMessagePeer } from '../../api/messages/direct-message'
import { directMessagePeerName } from '../../common/messages/conversation-row'
import type { UnsentMessage } from '../../common/messages/direct-message-outbox'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { VarnelUserHomePageText } from '../../text/groups/users/user-home-text'
import { useText } from '../../text/use-text'
import { useLongPress } from '../../ui/controls/use-long-press'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { VarnelImageViewer } from '../../ui/viewer/varnel-image-viewer'
import type { DirectMessageChatController } from './chat-controller'
import styles from './chat-message.module.css'
import type { ChatRow } from './chat-rows'
import { DirectMessageImageView } from './direct-message-image-view'
import { messageTime } from './message-time'

interface ChatMessageProps {
  readonly row: ChatRow
  readonly chat: DirectMessageChatController
}

/** A line of a conversation: what somebody says, or a note between that. */
export function ChatMessage({ row, chat }: ChatMessageProps) {
  const text = useText(DirectMessageText)
  if ('time' in row) return <p class={styles.time}>{messageTime(row.time)}</p>
  if ('unsent' in row) {
    const { unsent } = row
    const onHold = unsent.hasFailed ? () => void chat.actions.openForUnsent(unsent) : undefined
    return (
      <Line row={row} chat={chat} onHold={onHold} state={<SendState message={unsent} chat={chat} />}>
        {unsent.picture ? (
          <Picture size={unsent.picture} picture={() => unsent.shown} />
        ) : (
          <Said row={row}>{unsent.text}</Said>
        )}
      </Line>
    )
  }
  const { kind, fromMe, image, text: said } = row.message
  if (kind === 'recalled') return <ChatNote>{fromMe ? text.recalledByMe : text.recalledByPeer}</ChatNote>
  return (
    <Line row={row} chat={chat} onHold={() => void chat.actions.openForMessage(row.message)}>
      {kind === 'text' && <Said row={row}>{said}</Said>}
      {kind === 'image' && image && (
        <Picture size={image} picture={() => chat.session.pictures.of(image.imageId).value} />
      )}
    </Line>
  )
}

export const ChatNote = ({ children }: { readonly children: ComponentChildren }) => (
  <p class={styles.note}>{children}</p>
)

interface LineProps extends ChatMessageProps {
  /** What can be done with the message. */
  readonly onHold?: () => void
  readonly state?: ComponentChildren
  readonly children: ComponentChildren
}

function Line({ row, chat, onHold, state, children }: LineProps) {
  const { messageActionsTitle } = useText(DirectMessageText)
  const isMine = row.side === 'mine'
  const { peer } = chat
  return (
    <div class={isMine ? `${styles.line} ${styles.mine}` : styles.line}>
      {!isMine && (
        <span class={styles.face}>{row.startsRun && peer.value && <Face peer={peer.value} chat={chat} />}</span>
      )}
      {state}
      <div class={styles.bubble} {...useLongPress(onHold)}>
        {children}
      </div>
      {onHold && (
        <VarnelPressable class={styles.more} onTap={onHold} aria-label={messageActionsTitle}>
          <VarnelIcon name="more" size={16} color="currentColor" />
        </VarnelPressable>
      )}
    </div>
  )
}

function Face({ peer, chat }: { readonly peer: DirectMessagePeer; readonly chat: DirectMessageChatController }) {
  const text = useText(VarnelUserHomePageText)
  const name = directMessagePeerName(peer)
  const face = <VarnelAvatar name={name} imageUrl={peer.deleted ? null : peer.avatarUrl} size={36} />
  if (!chat.openPeer) return face
  return (
    <VarnelPressable onTap={chat.openPeer} aria-label={text.openSemanticLabel({ name })}>
      {face}
    </VarnelPressable>
  )
}

const Said = ({ row, children }: { readonly row: ChatRow; readonly children: ComponentChildren }) => (
  <p class={row.startsRun ? `${styles.said} ${styles.first}` : styles.said} dir="auto">
    {children}
  </p>
)

interface PictureProps {
  readonly size: { readonly width: number | null; readonly height: number | null }
  /** Read wherever it is shown: it may arrive only after the reader has opened it. */
  readonly picture: () => Blob | null
}

function Picture({ size, picture }: PictureProps) {
  const text = useText(DirectMessageText)
  const { width, height } = shownSize(size)
  const open = () =>
    void VarnelImageViewer.show([picture], 0, (it) => <DirectMessageImageView picture={it()} isWhole />)
  return (
    <VarnelPressable
      class={styles.picture}
      style={{ width: `${width}px`, 'aspect-ratio': `${width} / ${height}` }}
      onTap={open}
      aria-label={text.image}
    >
      <DirectMessageImageView picture={picture()} />
    </VarnelPressable>
  )
}

const within = (length: number, least: number, most: number) => Math.min(most, Math.max(least, length))

/** As large as a bubble may be, in pixels; very long shapes are cut. */
export function shownSize({ width, height }: PictureProps['size']): {
  readonly width: number
  readonly height: number
} {
  if (!width || !height || width < 0 || height < 0) return { width: 160, height: 160 }
  const aspect = width / height
  const isTall = 200 / aspect > 260
  return {
    width: within(isTall ? 260 * aspect : 200, 96, 200),
    height: within(isTall ? 260 : 200 / aspect, 96, 260),
  }
}

interface SendStateProps {
  readonly message: UnsentMessage
  readonly chat: DirectMessageChatController
}

function SendState({ message, chat }: SendStateProps) {
  const text = useText(DirectMessageText)
  if (!message.hasFailed) {
    return (
      <span class={styles.sending} role="img" aria-label={text.sending}>
        <VarnelSpinner size={16} />
      </span>
    )
  }
  return (
    <VarnelPressable
      class={styles.failed}
      roomy
      onTap={() => void chat.outbox.retry(message)}
      aria-label={text.sendFailed}
      data-key="direct-message-retry"
    >
      !
    </VarnelPressable>
  )
}
