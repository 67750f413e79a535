import { LinkFailure, openLink } from '../../platform/open-link'
import { LegalText } from '../../text/groups/account/legal-text'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import styles from './varnel-policy-links.module.css'

const publicWebHost: string = import.meta.env.VITE_PUBLIC_WEB_HOST

const pages = [
  ['terms', 'terms'],
  ['privacy', 'privacy'],
  ['support', 'support'],
  ['dataRequest', 'account-deletion'],
] as const

export type PolicySlug = (typeof pages)[number][1]

/** The policies of the product, one below the other; each opens its page on the web. */
export function VarnelPolicyLinks() {
  const text = useText(LegalText)
  return (
    <div class={styles.links}>
      {pages.map(([name, slug]) => (
        <VarnelPressable key={slug} class={styles.link} onTap={() => void VarnelPolicyLinks.open(slug)}>
          {text[name]}
        </VarnelPressable>
      ))}
    </div>
  )
}

VarnelPolicyLinks.open = async (slug: PolicySlug): Promise<void> => {
  try {
    await openLink(`https://${publicWebHost}/library/${slug}`)
  } catch (thrown) {
    if (!(thrown instanceof LinkFailure)) throw thrown
    VarnelToast.show(textNow(VarnelErrorText).requestFailed)
  }
}
