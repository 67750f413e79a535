import type { ComponentChildren } from 'preact'
import { useId } from 'preact/hooks'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelFormat } from '../../text/format'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { useText } from '../../text/use-text'
import { SelectionMenu } from './selection-menu'
import { TextControl, type TextControlProps } from './text-control'
import styles from './varnel-input.module.css'

interface InputLimits {
  /** How many characters are wanted at most. */
  readonly maxLength: number
  /** How many of them may be Chinese. */
  readonly maxHan?: number
}

export interface VarnelInputProps extends TextControlProps, Partial<InputLimits> {
  readonly hint?: string
  readonly label?: string
  readonly showCounter?: boolean
  /** Inside the box, before and behind the text. */
  readonly leading?: ComponentChildren
  readonly trailing?: ComponentChildren
  readonly enabled?: boolean
  readonly minLines?: number
  /** Null for a field that grows with its text. */
  readonly maxLines?: number | null
  /** In pixels, for a field of several lines that does not grow. */
  readonly height?: number
  /** The `font` of the entered text. */
  readonly textStyle?: string
  /** Without a box, for a page that is one large field. */
  readonly plain?: boolean
  /** Draws each paragraph of a field of several lines, such as with colours in it. It must stay the same text. */
  readonly drawn?: (paragraph: string) => ComponentChildren
  readonly 'data-key'?: string
}

const asItIs = (paragraph: string) => paragraph

/** Letters that an input method is still putting together are left to it. */
const composing = (isComposing: boolean) => (event: CompositionEvent) => {
  ;(event.currentTarget as HTMLElement).toggleAttribute('data-composing', isComposing)
}

/** A press on what stands around the text leaves the keyboard open. */
function keepKeyboard(event: MouseEvent) {
  if (!(event.target as Element).matches('input, textarea')) event.preventDefault()
}

/** The one field for text. A text over its limit is marked, not cut: whoever shows the field decides what that means. */
export function VarnelInput(props: VarnelInputProps) {
  const { text, hint, label, maxLength, maxHan, showCounter = true, enabled = true, plain = false } = props
  const { minLines, maxLines = 1, height, obscureText = false } = props
  const id = useId()
  const isMultiline = !obscureText && (maxLines !== 1 || height !== undefined)
  const isGrowing = isMultiline && height === undefined
  // Browsers that can't fit a field to its text get its height from an unseen copy.
  const drawn = props.drawn ?? (isGrowing && !CSS.supports('field-sizing: content') ? asItIs : undefined)
  const isTooLong = maxLength !== undefined && !ContentTextLimits.fits(text.value, maxLength, { maxHan })
  const counter = maxLength !== undefined && showCounter && (
    <InputCounter text={text.value} maxLength={maxLength} maxHan={maxHan} isTooLong={isTooLong} />
  )
  const looks = [styles.input, plain && styles.plain, isMultiline && styles.multiline]
  const control = (
    <TextControl
      {...props}
      isMultiline={isMultiline}
      attributes={{
        id,
        class: styles.control,
        disabled: !enabled,
        placeholder: hint,
        'aria-label': label ?? hint,
        'aria-invalid': isTooLong,
      }}
    />
  )
  return (
    <div
      class={looks.filter(Boolean).join(' ')}
      style={{
        '--font': props.textStyle,
        '--height': height && `${height}px`,
        '--min-lines': minLines,
        '--max-lines': maxLines ?? undefined,
        '--before': props.leading ? '16px' : undefined,
        '--behind': props.trailing ? '8px' : undefined,
      }}
      data-key={props['data-key']}
    >
      {label && (
        <div class={styles.labelRow}>
          <label for={id} class={styles.label}>
            {label}
          </label>
          {counter}
        </div>
      )}
      <label for={id} class={styles.box} onMouseDown={keepKeyboard}>
        {props.leading && <span class={styles.leading}>{props.leading}</span>}
        <span
          class={props.drawn ? `${styles.writing} ${styles.drawing}` : styles.writing}
          onCompositionStart={composing(true)}
          onCompositionEnd={composing(false)}
        >
          {drawn && (
            <span class={styles.drawn} aria-hidden="true">
              {text.value.split('\n').map((paragraph, place) => (
                <span key={place}>{drawn(paragraph)}</span>
              ))}
            </span>
          )}
          {obscureText ? control : <SelectionMenu>{control}</SelectionMenu>}
        </span>
        {props.trailing}
      </label>
      {(isTooLong || (counter && !label)) && (
        <div class={styles.messageRow}>
          <span class={styles.error} role="alert">
            {isTooLong && useText(VarnelErrorText).contentTooLong}
          </span>
          {!label && counter}
        </div>
      )}
    </div>
  )
}

interface InputCounterProps extends InputLimits {
  readonly text: string
  readonly isTooLong: boolean
}

function InputCounter({ text, maxLength, maxHan, isTooLong }: InputCounterProps) {
  const { hanCounter } = useText(VarnelErrorText)
  const characters = [ContentTextLimits.length(text), maxLength].map(VarnelFormat.wholeNumber).join('/')
  return (
    <span class={isTooLong ? `${styles.counter} ${styles.tooLong}` : styles.counter}>
      {maxHan === undefined
        ? characters
        : `${characters} · ${hanCounter({ used: ContentTextLimits.hanCount(text), limit: maxHan })}`}
    </span>
  )
}
