import { DirectMessage, type DirectMessagePeer } from '../../api/messages/direct-message'
import { directMessagePeerName } from '../../common/messages/conversation-row'
import type { DirectMessageChatArgs } from '../../common/route-arguments/message-routes'
import { type PageProps, pageModule } from '../../navigation/route'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { VarnelUserHomePageText } from '../../text/groups/users/user-home-text'
import { useText } from '../../text/use-text'
import { VarnelAppBar } from '../../ui/bars/varnel-app-bar'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { DirectMessageChatController } from './chat-controller'
import { ChatInputBar } from './chat-input-bar'
import { ChatList } from './chat-list'
import { ChatMessage } from './chat-message'
import styles from './chat-page.module.css'
import { chatRows } from './chat-rows'

type Props = PageProps<DirectMessageChatController>

function DirectMessageChatPage({ controller }: Props) {
  const text = useText(DirectMessageText)
  const state = controller.state.value
  return (
    <div class={styles.page}>
      <VarnelAppBar
        backLabel={text.back}
        titleWidget={<Title controller={controller} />}
        actions={
          state && (
            <VarnelButton
              leadingIcon="more"
              variant="plain"
              size="large"
              semanticLabel={text.moreSemanticLabel}
              onPressed={() => void controller.actions.openMenu()}
              data-key="direct-message-chat-more"
            />
          )
        }
      />
      {state?.status === 'request_incoming' && <p class={styles.banner}>{text.requestBanner}</p>}
      <main class={styles.body} onPointerDown={controller.sending.closeDrawer}>
        <Body controller={controller} />
      </main>
      {state && <ChatInputBar chat={controller} />}
    </div>
  )
}

function Title({ controller }: Props) {
  const text = useText(VarnelUserHomePageText)
  const peer = controller.peer.value
  const name = peer ? directMessagePeerName(peer) : ''
  const { openPeer } = controller
  return (
    <h1 class={peer?.deleted ? `${styles.title} ${styles.gone}` : styles.title}>
      {openPeer && name ? (
        <VarnelPressable class={styles.name} onTap={openPeer} aria-label={text.openSemanticLabel({ name })}>
          {name}
        </VarnelPressable>
      ) : (
        name
      )}
    </h1>
  )
}

function Body({ controller }: Props) {
  const text = useText(DirectMessageText)
  const { isWithSelf, state, hasFailed, rows, history } = controller
  if (isWithSelf) return <VarnelPageState drawing="letter" title={text.selfChat} />
  if (hasFailed.value) {
    const retry = { label: text.retry, onPress: () => void controller.load() }
    return <VarnelPageState drawing="letter" title={text.loadChatFailed} action={retry} />
  }
  if (!state.value) return <Ghost controller={controller} />
  if (rows.value.length === 0 && history.older.value === 'end') return <Intro peer={state.value.peer} />
  return <ChatList chat={controller} />
}

const ghostRows = chatRows(
  ['xxxxx xxxx xx', 'xxxx xxx', 'xxx xxxxxx xxxxx xxx', 'xxxxx'].map((text, index) =>
    DirectMessage({ message_id: String(index), kind: 'text', text, from_me: index % 2 > 0 }),
  ),
  [],
)

const Ghost = ({ controller }: Props) => (
  <VarnelGhost>
    <div class={styles.ghost}>
      {ghostRows.map((row) => (
        <ChatMessage key={row.key} row={row} chat={controller} />
      ))}
    </div>
  </VarnelGhost>
)

/** Nobody has said anything yet. */
function Intro({ peer }: { readonly peer: DirectMessagePeer }) {
  const text = useText(DirectMessageText)
  const name = directMessagePeerName(peer)
  return (
    <div class={styles.intro}>
      <VarnelAvatar name={name} imageUrl={peer.deleted ? null : peer.avatarUrl} size={64} />
      <p class={styles.introName}>{name}</p>
      {!peer.deleted && <p class={styles.hint}>{text.emptyHint}</p>}
    </div>
  )
}

export default pageModule({
  page: DirectMessageChatPage,
  controller: (args: DirectMessageChatArgs) => new DirectMessageChatController(args),
})
