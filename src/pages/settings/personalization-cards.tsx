/*
 * Two pieces that explain why personalised recommendations aren't on: a card with the notice and a
 * button to accept it, and a hint about the reader's age. Neither keeps state or sends anything;
 * what is shown comes in through the props, and presses go back out through the callbacks.
 */
import type { ReaderPrivacySettings } from '../../api/recommendations/reader-recommendation-profile-api'
import { PersonalizationNoticeText } from '../../common/age-band/personalization-notice-text'
import { AgeBandText } from '../../text/groups/account/age-band-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import styles from './personalization-cards.module.css'

interface NoticeCardProps {
  /**
   * Shows the button as loading while the confirmation is on its way.
   */
  readonly isBusy: boolean
  readonly onConfirm: () => void
}

/** Recommendations wait until the reader has seen what they are made from. */
export function PersonalizationNoticeCard({ isBusy, onConfirm }: NoticeCardProps) {
  const text = useText(AgeBandText)
  return (
    <VarnelSettingGroup>
      <div class={styles.notice}>
        <h2 class={styles.title}>{text.noticeTitle}</h2>
        <PersonalizationNoticeText />
        <VarnelButton
          label={text.noticeEnable}
          multiline
          loading={isBusy}
          onPressed={onConfirm}
          data-key="personalization-notice-confirm"
        />
      </div>
    </VarnelSettingGroup>
  )
}

interface BlockedHintProps {
  readonly reason: ReaderPrivacySettings['personalizationBlockedReason']
  /**
   * Without it, the hint for an unknown age has its text but no button.
   */
  readonly onConfirmAge?: () => void
}

/** Why recommendations can't be turned on; nothing where the reader's age doesn't stand in the way. */
export function PersonalizationBlockedHint({ reason, onConfirmAge }: BlockedHintProps) {
  const text = useText(AgeBandText)
  // Other reasons, such as a pending notice, give no hint here, and neither does having no reason
  // at all.
  if (reason !== 'age_unknown' && reason !== 'minor') return null
  // Only two reasons are left at this point, so false means "minor". That case gets an explanation
  // without a button, since confirming an age is offered only where none is known.
  const isUnknown = reason === 'age_unknown'
  return (
    <div class={styles.hint} data-key="personalization-blocked-hint">
      <p>{isUnknown ? text.blockedAgeUnknown : text.blockedMinor}</p>
      {isUnknown && onConfirmAge && (
        <VarnelButton
          label={text.confirmAge}
          variant="plain"
          size="small"
          onPressed={onConfirmAge}
          data-key="personalization-confirm-age"
        />
      )}
    </div>
  )
}
