/*
 * Lets the reader switch two groups of notifications on or off for the account. The controller
 * loads the preferences as soon as it is made and puts them into an AccountSetting, which the page
 * reads. A switch calls choose, which works out the preferences to expect and hands them on
 * together with the change to be saved. Until preferences are there, the page shows a skeleton or,
 * after a failure, a retry; during a save the switches take no input.
 */
import { type ReaderInboxPreferences, readerNotificationApi } from '../../api/notifications/reader-notification-api'
import { SendingNote } from '../../common/sending/sending-note'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelRootText } from '../../text/groups/app/root-text'
import { VarnelHomePageText } from '../../text/groups/home/home-text'
import { VarnelNotificationCenterPageText } from '../../text/groups/notifications/notification-center-text'
import { VarnelPrivacySettingsPageText } from '../../text/groups/profile/privacy-settings-text'
import { VarnelSettingsPageText } from '../../text/groups/profile/settings-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelSwitchRow } from '../../ui/layout/varnel-switch-row'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { AccountSetting } from './account-setting'

/**
 * What is sent for one switch. The group "interactions" covers comments, likes and follows in a
 * single change.
 */
interface Change {
  readonly group: 'updates' | 'interactions'
  readonly isWanted: boolean
}

/** Of which news the reader is told. */
class NotificationSettingsController extends PageController {
  private readonly api = find(readerNotificationApi)
  readonly loads = this.latest()
  readonly setting = new AccountSetting<Change, ReaderInboxPreferences>('NotificationSettingsController', {
    save: ({ group, isWanted }) => this.api.setPreferences(group, isWanted),
    // Asks for the same preferences as the first load, so what is read here can stand in the
    // setting as it is.
    read: () => this.api.preferences().ask(),
    failed: () => textNow(VarnelPrivacySettingsPageText).saveFailed,
  })

  constructor() {
    super()
    // The fields are set right after super(), so load, itself a field, already finds the request
    // runner and the setting.
    void this.load()
  }

  /**
   * Both ask and show are handed over without their objects, so they have to work without a "this"
   * from the caller.
   */
  load = (): Promise<void> => this.loads.run(this.api.preferences().ask, this.setting.show)

  choose = (group: Change['group'], isWanted: boolean): void => {
    // The preferences can't be null here as long as choose is called only from the switches, which
    // are drawn once a value is there.
    const shown = this.setting.value.peek()!
    // One answer for three kinds can't leave them mixed: switching interactions on with only likes
    // set gives comments, likes and follows all true and isMixed false, while updates keeps its
    // value.
    const change =
      group === 'updates'
        ? { updates: isWanted }
        : { comments: isWanted, likes: isWanted, follows: isWanted, isMixed: false }
    void this.setting.change({ group, isWanted }, { ...shown, ...change })
  }
}

type Props = PageProps<NotificationSettingsController>

function NotificationSettingsPage({ controller }: Props) {
  const { notificationsSemanticLabel } = useText(VarnelHomePageText)
  const { back } = useText(VarnelSettingsPageText)
  return (
    <VarnelPage title={notificationsSemanticLabel} backLabel={back}>
      <Content controller={controller} />
    </VarnelPage>
  )
}

function Content({ controller }: Props) {
  const text = useText(VarnelNotificationCenterPageText)
  const { partlyEnabled } = useText(VarnelSettingsPageText)
  const { serviceUnavailable } = useText(VarnelRootText)
  const { setting, loads } = controller
  const wanted = setting.value.value
  // The value is looked at before the failure, so preferences that are already there stay on
  // screen when a later load fails.
  if (!wanted) {
    // The skeleton also covers the moment when nothing is running and nothing has failed; the
    // retry needs a failure that isn't being tried again.
    if (loads.busy.value || !loads.failure.value) {
      return (
        <VarnelSkeletonGroup>
          <VarnelSkeleton height={168} radius="var(--radius-lg)" />
        </VarnelSkeletonGroup>
      )
    }
    const retry = { label: text.retry, onPress: () => void controller.load() }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
  }
  // Read once for both switches: a change to either group builds on all the shown preferences, so
  // the other has to wait as well.
  const isBusy = setting.sending.isBusy.value
  // The interactions switch is on only when all three kinds are. With comments on and likes off it
  // stands at off, and the subtitle tells of the mixture if isMixed is set.
  return (
    <>
      <VarnelSettingGroup>
        <VarnelSwitchRow
          title={text.filterUpdate}
          value={wanted.updates}
          onChanged={isBusy ? undefined : (isOn) => controller.choose('updates', isOn)}
          data-key="notifications-updates"
        />
        <VarnelSwitchRow
          title={text.filterInteraction}
          subtitle={wanted.isMixed ? partlyEnabled : undefined}
          value={wanted.comments && wanted.likes && wanted.follows}
          onChanged={isBusy ? undefined : (isOn) => controller.choose('interactions', isOn)}
          data-key="notifications-interactions"
        />
        <VarnelSettingRow title={text.filterSystem} value={serviceUnavailable} enabled={false} />
      </VarnelSettingGroup>
      <SendingNote sending={setting.sending} />
    </>
  )
}

export default pageModule({ page: NotificationSettingsPage, controller: () => new NotificationSettingsController() })
