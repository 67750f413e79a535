import { VarnelTag } from '../../../ui/controls/varnel-tag'
import styles from './reader-sheet.module.css'

interface ReasonTagsProps<Reason extends string> {
  readonly title: string
  readonly reasons: readonly Reason[]
  readonly labelOf: (reason: Reason) => string
  readonly chosen: Reason | null
  /** Without it nothing can be chosen now. */
  readonly onChosen?: (reason: Reason) => void
  /** Each tag's key is this with its reason. */
  readonly keyPrefix: string
}

/** What is wrong, in one tap. */
export function ReasonTags<Reason extends string>(props: ReasonTagsProps<Reason>) {
  const { title, reasons, labelOf, chosen, onChosen, keyPrefix } = props
  return (
    <fieldset class={styles.form} disabled={!onChosen}>
      <legend class={styles.label}>{title}</legend>
      <div class={styles.tags}>
        {reasons.map((reason) => (
          <VarnelTag
            key={reason}
            label={labelOf(reason)}
            selected={reason === chosen}
            onTap={() => onChosen?.(reason)}
            data-key={`${keyPrefix}${reason}`}
          />
        ))}
      </div>
    </fieldset>
  )
}
