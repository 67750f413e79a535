import { AgeBandText } from '../../text/groups/account/age-band-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import styles from './policy-link.module.css'
import { type PolicySlug, VarnelPolicyLinks } from './varnel-policy-links'

interface PolicyLinkProps {
  readonly slug: PolicySlug
  readonly label: string
}

/** Words within a text that open one of the policies. */
export const PolicyLink = ({ slug, label }: PolicyLinkProps) => (
  <VarnelPressable class={styles.link} role="link" onTap={() => void VarnelPolicyLinks.open(slug)}>
    {label}
  </VarnelPressable>
)

export const PrivacyPolicyLink = () => <PolicyLink slug="privacy" label={useText(AgeBandText).learnMore} />
