/*
 * Settings for direct messages: whether strangers may write to the reader, and the way to the
 * blocked people. DirectMessageChoice first asks the session whether the account may use messages,
 * and only then loads the setting. The group draws from its signals and disappears altogether when
 * messages aren't available. A change of the switch goes through the AccountSetting, while blocked
 * people are handled in a sheet that receives the same availability signal.
 */
import { signal } from '@preact/signals'
import { readerDirectMessageApi } from '../../../api/messages/reader-direct-message-api'
import { directMessageSession } from '../../../common/messages/direct-message-session'
import { SendingNote } from '../../../common/sending/sending-note'
import type { Latest } from '../../../core/latest'
import { find } from '../../../core/registry'
import { ignoreFailure } from '../../../platform/failure'
import { DirectMessageText } from '../../../text/groups/messages/direct-message-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelSwitchRow } from '../../../ui/layout/varnel-switch-row'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { AccountSetting } from '../account-setting'
import { showBlockedPeers } from './blocked-peers-sheet'

/** Who may write to the reader. */
export class DirectMessageChoice {
  private readonly api = find(readerDirectMessageApi)
  private readonly session = find(directMessageSession)
  /**
   * Written by load alone: cleared before a request for the setting and set from the outcome once
   * it has ended.
   */
  readonly hasFailed = signal(false)
  readonly acceptsStrangers = new AccountSetting('PrivacySettingsController', {
    save: (isWanted: boolean) => this.api.setAcceptsStrangers(isWanted),
    read: () => this.api.acceptsStrangers().ask(),
    failed: () => textNow(DirectMessageText).settingsSaveFailed,
  })

  /**
   * The request runner is handed in by whoever makes the choice, so its failure can be read from
   * outside too.
   */
  constructor(private readonly loads: Latest) {}

  /** Not every account may write to others. */
  get isAvailable() {
    return this.session.isAvailable
  }

  load = async (): Promise<void> => {
    // A failed question isn't reported here; the next line goes by whatever availability the
    // session holds.
    await this.session.askAvailability().catch(ignoreFailure)
    // An account without messages isn't asked about its setting, and an earlier failure mark is
    // left as it is, since the group isn't drawn then.
    if (!this.isAvailable.peek()) return
    // Cleared first, so that a retry brings back the skeleton in place of the failure.
    this.hasFailed.value = false
    await this.loads.run(this.api.acceptsStrangers().ask, this.acceptsStrangers.show)
    this.hasFailed.value = this.loads.failure.peek() !== null
  }
}

export function DirectMessageGroup({ choice }: { readonly choice: DirectMessageChoice }) {
  const text = useText(DirectMessageText)
  // Reading the signal here makes the group appear or vanish by itself when availability changes.
  if (!choice.isAvailable.value) return null
  // Taken off its object, change is called without a "this", so it must not depend on one.
  const { value, sending, change } = choice.acceptsStrangers
  const retry = { label: text.retry, onPress: () => void choice.load() }
  // The switch is tested against null because false is an answer as well. With null and no failure
  // there is a skeleton, with a failure the retry below. The row for blocked people stays in each
  // case, as it doesn't need the setting. The switch passes its value twice: once to send, once to
  // show.
  return (
    <div>
      <VarnelSettingGroup title={text.settingsGroup}>
        {value.value !== null && (
          <VarnelSwitchRow
            title={text.settingsAcceptFrom}
            value={value.value}
            onChanged={sending.isBusy.value ? undefined : (isWanted) => void change(isWanted, isWanted)}
            data-key="privacy-direct-message-accept"
          />
        )}
        {value.value === null && !choice.hasFailed.value && (
          <VarnelSkeletonGroup>
            <VarnelSkeleton height={56} />
          </VarnelSkeletonGroup>
        )}
        <VarnelSettingRow
          title={text.settingsBlockedAccounts}
          onTap={() => void showBlockedPeers(choice.isAvailable)}
          data-key="privacy-direct-message-blocked"
        />
      </VarnelSettingGroup>
      {choice.hasFailed.value && <VarnelPageState title={text.settingsLoadFailed} action={retry} compact />}
      <SendingNote sending={sending} />
    </div>
  )
}
