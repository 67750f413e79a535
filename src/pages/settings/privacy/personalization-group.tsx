/*
 * Draws the personalisation switch with what belongs around it. Without settings there is a retry
 * after a failure and a skeleton before; with them come the notice card, the switch, the age hint
 * and the note on sending. The blocking reason steers it all: each one disables the switch, a
 * pending notice brings the card, and an unknown or minor age brings the hint.
 */
import type { ComponentChildren } from 'preact'
import { SendingNote } from '../../../common/sending/sending-note'
import { VarnelPrivacySettingsPageText } from '../../../text/groups/profile/privacy-settings-text'
import { useText } from '../../../text/use-text'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSwitchRow } from '../../../ui/layout/varnel-switch-row'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { PersonalizationBlockedHint, PersonalizationNoticeCard } from '../personalization-cards'
import type { PersonalizationChoice } from './personalization-choice'
import styles from './personalization-group.module.css'

interface PersonalizationGroupProps {
  /**
   * Owned by the caller, which also has to start its first load; the group itself only loads again
   * on a retry.
   */
  readonly choice: PersonalizationChoice
  readonly title: string
  readonly subtitle: string
  /** Rows before the switch. */
  readonly children?: ComponentChildren
}

/** Turns recommendations to the reader's taste on and off, or says what is in the way. */
export function PersonalizationGroup({ choice, title, subtitle, children }: PersonalizationGroupProps) {
  const text = useText(VarnelPrivacySettingsPageText)
  const settings = choice.setting.value.value
  // A failure counts only while there are no settings. If a later load fails, the last known ones
  // stay on screen.
  if (!settings && choice.failure.value) {
    const retry = { label: text.retry, onPress: choice.load }
    return <VarnelPageState title={text.loadFailed} action={retry} compact />
  }
  if (!settings) {
    return (
      <VarnelSkeletonGroup>
        <VarnelSkeleton height={72} radius="var(--radius-lg)" />
      </VarnelSkeletonGroup>
    )
  }
  // The switch shows the enabled flag and not the separate personalizationSwitch, which choose
  // sets along with it.
  const { personalizationBlockedReason: reason, personalizationEnabled } = settings
  // The age button needs a loaded age band, because changeAge would return without asking
  // anything. The hint then still decides by the reason whether the button is drawn.
  return (
    <section class={styles.group}>
      {reason === 'notice_pending' && (
        <PersonalizationNoticeCard isBusy={choice.setting.sending.isBusy.value} onConfirm={choice.acknowledgeNotice} />
      )}
      <VarnelSettingGroup>
        {children}
        <VarnelSwitchRow
          title={title}
          subtitle={subtitle}
          value={personalizationEnabled}
          onChanged={reason ? undefined : choice.choose}
          data-key="personalization-switch"
        />
      </VarnelSettingGroup>
      <PersonalizationBlockedHint reason={reason} onConfirmAge={choice.ageBand.value ? choice.changeAge : undefined} />
      <SendingNote sending={choice.setting.sending} />
    </section>
  )
}
