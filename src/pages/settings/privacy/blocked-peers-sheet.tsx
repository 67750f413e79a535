/*
 * Opens a sheet with the people the reader has blocked, each with a button to lift the block. Each
 * opening makes its own controller, which holds the list and the sending state of each person's
 * button. Lifting a block goes through Switches, and only when that reports no failure does the
 * person leave the list; otherwise a toast appears and the row stays for another try. The caller's
 * availability signal closes the sheet.
 */
import { computed, type ReadonlySignal } from '@preact/signals'
import { DirectMessagePeer } from '../../../api/messages/direct-message'
import { readerDirectMessageApi } from '../../../api/messages/reader-direct-message-api'
import { ListBody } from '../../../common/lists/list-body'
import { onePage, PagedList } from '../../../common/lists/paged-list'
import { Switches } from '../../../common/sending/switches'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { untilGone } from '../../../net/sent'
import { DirectMessageText } from '../../../text/groups/messages/direct-message-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import styles from './blocked-peers-sheet.module.css'

/** Whom the reader lets write to them no more, and the way to take that back. */
class BlockedPeers extends PageController {
  private readonly api = find(readerDirectMessageApi)
  /**
   * The whole list comes as one page. The user id is each entry's key, and unblock removes by the
   * same id.
   */
  readonly peers = new PagedList(
    this.latest(),
    () => onePage(this.api.blockedPeers()),
    ({ userId }: DirectMessagePeer) => userId,
  )
  /**
   * The state is simply whether the person is blocked. Nothing is shown from here, because the
   * outcome is seen in the list: the row either goes or stays.
   */
  private readonly blocks = new Switches<boolean>({
    source: 'PrivacySettingsController',
    name: 'a block was not lifted',
    isOn: (isBlocked) => isBlocked,
    show: () => {},
  })

  /**
   * Asked by user id, so only the button of the person concerned shows that it is busy.
   */
  isPending = ({ userId }: DirectMessagePeer): boolean => this.blocks.isPending(userId)

  unblock = async ({ userId }: DirectMessagePeer): Promise<void> => {
    // The answer to the request isn't needed: once it has gone through, the new state is known to
    // be false, not blocked.
    const save = async () => {
      await untilGone(() => this.api.setBlocked(userId, false))()
      return false
    }
    // Finds out how things really stand by looking for the person in a freshly fetched list.
    const read = async () => (await this.api.blockedPeers().ask()).some((peer) => peer.userId === userId)
    const failure = await this.blocks.turn(userId, true, { state: false, save, read })
    // The sheet may have been closed during the wait; a toast would then speak of something no
    // longer on screen.
    if (this.isClosed) return
    if (failure) VarnelToast.show(textNow(DirectMessageText).actionFailed)
    else this.peers.remove(userId)
  }
}

/**
 * Used only as the list's sample. It needs a display name, because a row without one shows the
 * text for a deleted user.
 */
const somebody = DirectMessagePeer({ user_id: '', display_name: 'xxxxxxxx' })

/** Closes by itself when the reader can't write to others any more, such as after signing out. */
export function showBlockedPeers(isAvailable: ReadonlySignal<boolean>): Promise<void> {
  // Made outside the drawing function, so that redrawing the sheet keeps the same list and pending
  // buttons.
  const blocked = new BlockedPeers()
  return VarnelSheet.show(
    () => {
      const text = useText(DirectMessageText)
      return (
        <>
          <VarnelSheetHeader title={text.settingsBlockedAccounts} />
          <ListBody
            list={blocked.peers}
            text={{ loadFailed: text.settingsLoadFailed, retry: text.retry }}
            sample={somebody}
            compact
            empty={{ title: text.settingsBlockedEmpty }}
            row={(peer) => (
              <div key={peer.userId} class={styles.peer}>
                <span class={styles.name} dir="auto">
                  {peer.deleted ? text.deletedUser : (peer.displayName ?? text.deletedUser)}
                </span>
                <VarnelButton
                  label={text.unblock}
                  variant="plain"
                  loading={blocked.isPending(peer)}
                  onPressed={() => void blocked.unblock(peer)}
                  data-key={`unblock-${peer.userId}`}
                />
              </div>
            )}
          />
        </>
      )
    },
    { height: 420, controller: blocked, closeWhen: computed(() => !isAvailable.value), padding: '32px 20px 20px' },
  )
}
