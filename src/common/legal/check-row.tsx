import { LegalText } from '../../text/groups/account/legal-text'
import { useText } from '../../text/use-text'
import { VarnelToggle } from '../../ui/controls/varnel-toggle'
import styles from './check-row.module.css'
import { PolicyLink } from './policy-link'

export interface CheckRowProps {
  readonly label: string
  readonly value: boolean
  /** Without it the row cannot be changed now. */
  readonly onChanged?: (value: boolean) => void
  /** Shows the terms and the privacy policy below the label. */
  readonly withPolicies?: boolean
  readonly 'data-key'?: string
}

/** Something to agree to. A tap counts anywhere on the row, but for its links. */
export function CheckRow({ label, value, onChanged, withPolicies = false, ...rest }: CheckRowProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the toggle is a button, which a label can be for.
    <label class={styles.row} data-key={rest['data-key']}>
      <span class={styles.toggle}>
        <VarnelToggle value={value} onChanged={onChanged} semanticLabel={label} />
      </span>
      <span class={styles.text}>
        {label}
        {withPolicies && <Policies />}
      </span>
    </label>
  )
}

function Policies() {
  const text = useText(LegalText)
  return (
    <span class={styles.policies}>
      <PolicyLink slug="terms" label={text.terms} />
      <PolicyLink slug="privacy" label={text.privacy} />
    </span>
  )
}
