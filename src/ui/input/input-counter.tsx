import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { useText } from '../../text/use-text'
import styles from './input-counter.module.css'

export interface InputLimits {
  /** How many characters are wanted at most. */
  readonly maxLength: number
  /** How many of them may be Chinese. */
  readonly maxHan?: number
}

interface InputCounterProps extends InputLimits {
  readonly text: string
  readonly isTooLong: boolean
}

export function InputCounter({ text, maxLength, maxHan, isTooLong }: InputCounterProps) {
  const { hanCounter } = useText(VarnelErrorText)
  const characters = `${ContentTextLimits.length(text)}/${maxLength}`
  return (
    <span class={isTooLong ? `${styles.counter} ${styles.tooLong}` : styles.counter}>
      {maxHan === undefined
        ? characters
        : `${characters} · ${hanCounter({ used: ContentTextLimits.hanCount(text), limit: maxHan })}`}
    </span>
  )
}
