import { VarnelTag } from './varnel-tag'
import styles from './varnel-tag-choice.module.css'

interface VarnelTagChoiceProps<Option extends string> {
  readonly title: string
  readonly options: readonly Option[]
  readonly labelOf: (option: Option) => string
  readonly chosen: Option | null
  /** Without it nothing can be chosen now. */
  readonly onChosen?: (option: Option) => void
  /** Each tag's key is this with its option. */
  readonly keyPrefix: string
}

/** One of a few things, in one tap. */
export function VarnelTagChoice<Option extends string>(props: VarnelTagChoiceProps<Option>) {
  const { title, options, labelOf, chosen, onChosen, keyPrefix } = props
  return (
    <fieldset class={styles.choice} disabled={!onChosen}>
      <legend class={styles.title}>{title}</legend>
      <div class={styles.tags}>
        {options.map((option) => (
          <VarnelTag
            key={option}
            label={labelOf(option)}
            selected={option === chosen}
            onTap={() => onChosen?.(option)}
            data-key={`${keyPrefix}${option}`}
          />
        ))}
      </div>
    </fieldset>
  )
}
