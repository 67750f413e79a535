import type { Signal } from '@preact/signals'
import type { Ref } from 'preact'
import { isGuest } from '../../core/present-account'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import type { TextElement } from '../../ui/input/text-control'
import { VarnelInput } from '../../ui/input/varnel-input'
import { requireAccount } from '../guest/guest-gate'
import styles from './comment-input-bar.module.css'

interface CommentInputBarProps {
  readonly text: Signal<string>
  readonly hint: string
  /** A text is on its way. */
  readonly busy: boolean
  readonly error?: string | null
  /** Who is answered, when the reader may still choose otherwise. */
  readonly answering?: { readonly name: string; readonly onCancel: () => void } | null
  readonly inputRef?: Ref<TextElement>
  readonly onSubmit: () => void
}

/** Where readers write below a list of comments. A guest is invited to sign in instead. */
export function CommentInputBar(props: CommentInputBarProps) {
  const { text: draft, hint, busy, error, answering, inputRef, onSubmit } = props
  const text = useText(VarnelCommentItemText)
  const isClosed = isGuest()
  const submit = () => {
    if (requireAccount('comment')) onSubmit()
  }
  return (
    <div class={styles.bar} data-key="comment-input-bar">
      {error && (
        <p class={styles.error} role="alert">
          {error}
        </p>
      )}
      {answering && (
        <div class={styles.answering}>
          <p class={styles.answered}>
            {text.reply} <bdi>@{answering.name}</bdi>
          </p>
          <VarnelPressable roomy onTap={answering.onCancel} aria-label={text.cancelReply}>
            <VarnelIcon name="close" size={16} color="currentColor" />
          </VarnelPressable>
        </div>
      )}
      <div class={styles.row}>
        <div class={styles.field} inert={isClosed}>
          <VarnelInput
            text={draft}
            hint={hint}
            enabled={!busy}
            maxLines={4}
            textInputAction="send"
            onSubmitted={submit}
            inputRef={inputRef}
            data-key="comment-input"
          />
        </div>
        {isClosed && (
          <button type="button" class={styles.gate} aria-label={hint} onClick={() => requireAccount('comment')} />
        )}
        <VarnelButton label={text.send} variant="plain" loading={busy} onPressed={submit} data-key="comment-send" />
      </div>
    </div>
  )
}
