import { DirectMessageConversation } from '../../api/messages/direct-message'
import { ListBody } from '../../common/lists/list-body'
import { ConversationRow } from '../../common/messages/conversation-row'
import { directMessageSession } from '../../common/messages/direct-message-session'
import { openDirectMessageChat } from '../../common/messages/open-direct-messages'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { type PageProps, pageModule } from '../../navigation/route'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { useText } from '../../text/use-text'
import { VarnelPage } from '../../ui/page/varnel-page'

/** What people have written whom the reader hasn't answered yet. */
class DirectMessageRequestsController extends PageController {
  private readonly session = find(directMessageSession)
  readonly list = this.session.folders.requests

  constructor() {
    super()
    this.onClose(listenToLifecycle({ resumed: () => void this.refresh() }))
  }

  protected override onReady(): void {
    void this.refresh()
  }

  /** Once answered, it is a request no more. */
  open = async ({ peer }: DirectMessageConversation): Promise<void> => {
    await openDirectMessageChat(peer.userId, peer)
    if (!this.isClosed) await this.refresh()
  }

  private refresh = async (): Promise<void> => {
    await Promise.all([this.list.refresh(), this.session.refreshSummary()])
    // A no of the server empties the list while it is being asked for: then it has to say so.
    if (this.list.isLoading.peek() && !this.isClosed) await this.list.refresh()
  }
}

const sample = DirectMessageConversation({
  peer: { display_name: 'Somebody' },
  last_message: { message_id: 'x', kind: 'text', text: 'What they would like to say' },
})

function DirectMessageRequestsPage({ controller }: PageProps<DirectMessageRequestsController>) {
  const text = useText(DirectMessageText)
  return (
    <VarnelPage title={text.requestsTitle} backLabel={text.requestsBack}>
      <ListBody
        list={controller.list}
        text={text}
        sample={sample}
        empty={{ drawing: 'letter', title: text.requestsEmpty }}
        row={(conversation) => (
          <ConversationRow
            key={conversation.conversationId}
            conversation={conversation}
            onTap={() => void controller.open(conversation)}
          />
        )}
      />
    </VarnelPage>
  )
}

export default pageModule({
  page: DirectMessageRequestsPage,
  controller: () => new DirectMessageRequestsController(),
})
