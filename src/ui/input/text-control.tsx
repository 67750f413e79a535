import type { Signal } from '@preact/signals'
import type { Ref } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { preventFocusZoom } from '../../platform/focus-zoom'
import { keptOfTyped, type TypingRules } from './typed-text'

export type TextElement = HTMLInputElement | HTMLTextAreaElement

export interface TextControlProps extends TypingRules {
  /** Belongs to whoever shows the field. */
  readonly text: Signal<string>
  /** Bullets in place of letters. */
  readonly obscureText?: boolean
  readonly autocorrect?: boolean
  /** Sentences begin with a capital letter. */
  readonly sentences?: boolean
  readonly keyboardType?: 'email' | 'url'
  /** What the phone or a password manager may offer to fill in. */
  readonly autofill?: 'username' | 'current-password' | 'new-password' | 'one-time-code' | 'nickname'
  /** What the keyboard's action key says and does. Without it the key starts a new line where there can be one. */
  readonly textInputAction?: 'next' | 'done' | 'go' | 'search' | 'send'
  readonly onChanged?: (text: string) => void
  readonly onSubmitted?: (text: string) => void
  /** For moving the focus or the caret from outside. */
  readonly inputRef?: Ref<TextElement>
}

interface Place {
  readonly isMultiline: boolean
  readonly attributes: Readonly<Record<string, unknown>>
}

/** From one field to the next of the page or sheet in front; behind the last one the keyboard goes. */
function advanceFocus(from: HTMLElement): void {
  const fields = [...document.querySelectorAll<HTMLElement>('input:enabled, textarea:enabled')]
  const within = fields.filter((field) => !field.closest('[inert]'))
  const next = within[within.indexOf(from) + 1]
  if (next) next.focus()
  else from.blur()
}

/** The bare place to write in: one line or several, with the rules for what it takes. */
export function TextControl({ isMultiline, attributes, inputRef, ...props }: TextControlProps & Place) {
  const { text, obscureText = false, autocorrect = true, textInputAction, onChanged, onSubmitted } = props
  /** What stood here before the characters that an input method is still putting together. */
  const beforeComposing = useRef('')
  useLayoutEffect(preventFocusZoom, [])

  const takeOver = (field: TextElement) => {
    if (field.value === text.peek()) return
    text.value = field.value
    onChanged?.(field.value)
  }

  const refuseExcess = (field: TextElement, previous: string) => {
    const typed = { text: field.value, caret: field.selectionStart ?? field.value.length }
    const kept = keptOfTyped(typed, previous, props)
    if (kept.text === field.value) return
    field.value = kept.text
    field.setSelectionRange(kept.caret, kept.caret)
  }

  const submit = (event: KeyboardEvent, field: TextElement) => {
    const startsLine = isMultiline && !textInputAction
    // Safari ends the composition first, and then tells of the Enter that did it: with the code of an input method.
    const isComposing = event.isComposing || event.keyCode === 229
    if (event.key !== 'Enter' || isComposing || startsLine) return
    event.preventDefault()
    if (textInputAction === 'next') advanceFocus(field)
    else field.blur()
    onSubmitted?.(text.peek())
  }

  const Field = (isMultiline ? 'textarea' : 'input') as 'input'
  return (
    <Field
      {...(isMultiline ? { rows: 1 } : {})}
      {...attributes}
      ref={inputRef as Ref<HTMLInputElement>}
      {...(isMultiline ? {} : { type: (obscureText ? 'password' : 'text') as 'text' })}
      inputMode={props.digitsOnly ? 'numeric' : props.keyboardType}
      enterKeyHint={textInputAction}
      autoComplete={props.autofill}
      autoCapitalize={props.sentences ? 'sentences' : 'none'}
      autoCorrect={autocorrect ? 'on' : 'off'}
      spellcheck={autocorrect && !obscureText}
      value={text.value}
      onInput={(event) => {
        if (!event.isComposing) refuseExcess(event.currentTarget, text.peek())
        takeOver(event.currentTarget)
      }}
      onCompositionStart={() => {
        beforeComposing.current = text.peek()
      }}
      onCompositionEnd={(event) => {
        refuseExcess(event.currentTarget, beforeComposing.current)
        takeOver(event.currentTarget)
      }}
      onKeyDown={(event) => submit(event, event.currentTarget)}
    />
  )
}
