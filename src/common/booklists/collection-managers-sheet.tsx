import { signal } from '@preact/signals'
import { type CollectionManagerInvitation, readerCollectionApi } from '../../api/collections/reader-collection-api'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { sendAgain, untilGone } from '../../net/sent'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { onePage, PagedList } from '../lists/paged-list'
import { sentWords } from '../sending/sent-words'
import styles from './collection-managers-sheet.module.css'

/** Who keeps a booklist together with its owner; without a booklist, what the reader is invited to keep. */
export class CollectionManagersController extends PageController {
  private readonly api = find(readerCollectionApi)
  readonly account = signal('')
  /** Whatever is being changed, nothing else is. */
  readonly isBusy = signal(false)
  readonly error = signal<string | null>(null)
  readonly list: PagedList<CollectionManagerInvitation>

  constructor(readonly collectionId: string | null) {
    super()
    this.list = new PagedList(
      this.latest(),
      () => onePage(this.api.managerInvitations(collectionId)),
      (invitation) => `${invitation.collectionId} ${invitation.userId}`,
    )
  }

  invite = async (): Promise<void> => {
    const { collectionId } = this
    const name = this.account.peek().trim()
    if (!collectionId || name === '') return
    if (await this.change(() => this.api.inviteManager(collectionId, name))) this.account.value = ''
  }

  /** Accepts an invitation, or takes one back. */
  answer = async ({ collectionId, userId }: CollectionManagerInvitation): Promise<void> => {
    const { collectionId: kept } = this
    await this.change(
      kept === null ? () => this.accept(collectionId) : untilGone(() => this.api.removeManager(kept, userId)),
    )
  }

  /** An invitation that is gone has been accepted, perhaps by its own first try, if the reader keeps the booklist now. */
  private async accept(collectionId: string): Promise<void> {
    try {
      await this.api.acceptManagerInvitation(collectionId)
    } catch (thrown) {
      const isGone = thrown instanceof BackendApiError && thrown.isGone
      if (!isGone || !(await this.api.acceptedManager(collectionId).ask())) throw thrown
    }
  }

  private async change(write: () => Promise<void>): Promise<boolean> {
    if (this.isBusy.peek()) return false
    this.isBusy.value = true
    this.error.value = null
    const sent = await sendAgain(write)
    if (!this.isClosed) await this.list.refresh()
    this.error.value = sentWords(sent, textNow(VarnelBooklistDetailPageText).loadFailed)
    this.isBusy.value = false
    return sent.end === 'done'
  }
}

export function openCollectionManagers(collectionId: string | null): Promise<void> {
  const controller = new CollectionManagersController(collectionId)
  return VarnelSheet.showAsRoute(() => <Managers controller={controller} />, {
    controller,
    height: 520,
    padding: '32px 20px 20px',
  })
}

interface Props {
  readonly controller: CollectionManagersController
}

function Managers({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const { list, collectionId } = controller
  const items = list.items.value
  const error = controller.error.value
  const isBusy = controller.isBusy.value
  return (
    <div class={styles.managers}>
      <VarnelSheetHeader title={collectionId === null ? text.managerInvites : text.managersTitle} compact />
      {collectionId !== null && (
        <div class={styles.invite}>
          <VarnelInput
            text={controller.account}
            hint={text.managerAccount}
            textInputAction="done"
            enabled={!isBusy}
            autocorrect={false}
            onSubmitted={() => void controller.invite()}
            data-key="booklist-manager-account"
          />
          <VarnelButton
            label={text.managerInvite}
            loading={isBusy}
            onPressed={controller.account.value.trim() ? () => void controller.invite() : undefined}
            data-key="booklist-manager-invite"
          />
        </div>
      )}
      {error && (
        <p class={styles.error} role="alert">
          {error}
        </p>
      )}
      <div class={styles.list} aria-busy={list.isLoading.value}>
        {list.isLoading.value && <VarnelSpinner size={20} />}
        {list.failure.value && (
          <VarnelPageState
            title={text.loadFailed}
            action={{ label: text.retry, onPress: () => void list.load() }}
            compact
          />
        )}
        {list.isEmpty.value && <VarnelPageState title={text.managerEmpty} compact />}
        {items.map((invitation) => (
          <Row
            key={`${invitation.collectionId} ${invitation.userId}`}
            invitation={invitation}
            controller={controller}
          />
        ))}
      </div>
    </div>
  )
}

function Row({ invitation, controller }: Props & { readonly invitation: CollectionManagerInvitation }) {
  const text = useText(VarnelBooklistDetailPageText)
  const { displayName, inviterName, collectionTitle, accepted } = invitation
  const isMine = controller.collectionId === null
  return (
    <div class={styles.row}>
      <div class={styles.who}>
        <p class={styles.name}>{isMine ? inviterName : displayName}</p>
        <p class={styles.note}>
          {isMine
            ? collectionTitle?.trim() || text.managerInvites
            : accepted
              ? text.managerActive
              : text.managerWaiting}
        </p>
      </div>
      <VarnelButton
        label={isMine ? text.managerAccept : text.managerRemove}
        variant="plain"
        size="small"
        onPressed={controller.isBusy.value ? undefined : () => void controller.answer(invitation)}
        data-key={`booklist-manager-${invitation.userId}`}
      />
    </div>
  )
}
