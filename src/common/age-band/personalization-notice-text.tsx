import { AgeBandText } from '../../text/groups/account/age-band-text'
import { useText } from '../../text/use-text'
import { PrivacyPolicyLink } from '../legal/policy-link'
import styles from './personalization-notice-text.module.css'

/** Tells adults that recommendations follow their taste. */
export const PersonalizationNoticeText = () => (
  <div class={styles.notice}>
    <p>{useText(AgeBandText).adultNotice}</p>
    <PrivacyPolicyLink />
  </div>
)
