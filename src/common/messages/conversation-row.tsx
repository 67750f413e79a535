import type { DirectMessage, DirectMessageConversation, DirectMessagePeer } from '../../api/messages/direct-message'
import { VarnelFormat } from '../../text/format'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelBadge } from '../../ui/controls/varnel-badge'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import styles from './conversation-row.module.css'

/** Empty for somebody without a name. */
export const directMessagePeerName = ({ deleted, displayName }: DirectMessagePeer): string =>
  deleted ? useText(DirectMessageText).deletedUser : (displayName ?? '')

function preview(message: DirectMessage | null): string {
  const text = useText(DirectMessageText)
  if (message?.kind === 'text') return (message.text ?? '').replaceAll('\n', ' ')
  if (message?.kind === 'image') return text.previewImage
  if (message?.kind === 'recalled') return message.fromMe ? text.recalledByMe : text.recalledByPeer
  return ''
}

interface ConversationRowProps {
  readonly conversation: DirectMessageConversation
  readonly onTap?: () => void
}

/** A conversation in a list: with whom, and what was said last. */
export function ConversationRow({ conversation, onTap }: ConversationRowProps) {
  const text = useText(DirectMessageText)
  const { conversationId, peer, lastMessage, unreadCount, time, status } = conversation
  const name = directMessagePeerName(peer)
  const said = preview(lastMessage)
  const isWaiting = status === 'request_outgoing'
  const isUnread = unreadCount > 0
  const spoken = [name, isUnread && text.unreadSemanticLabel(unreadCount), isWaiting && text.awaitingReplyTag, said]
  return (
    <VarnelPressable
      class={isUnread ? `${styles.row} ${styles.unread}` : styles.row}
      pressedScale={0.99}
      onTap={onTap}
      aria-label={VarnelSemantics.list(spoken)}
      data-key={`dm-${conversationId}`}
    >
      <VarnelAvatar name={name} imageUrl={peer.deleted ? null : peer.avatarUrl} size={44} />
      <span class={styles.words}>
        <span class={styles.line}>
          <span class={peer.deleted ? `${styles.name} ${styles.gone}` : styles.name} dir="auto">
            {name}
          </span>
          {time && <span class={styles.time}>{VarnelFormat.relativeTime(time)}</span>}
        </span>
        <span class={styles.line}>
          <span class={styles.said} dir="auto">
            {isWaiting && said ? VarnelSemantics.pair(text.awaitingReplyTag, said) : said}
          </span>
          {isUnread && <VarnelBadge text={VarnelFormat.count(unreadCount)} />}
        </span>
      </span>
    </VarnelPressable>
  )
}
