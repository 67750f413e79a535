import { useSignal } from '@preact/signals'
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { CommentReviewState } from '../../api/comments/comment'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { textNow, useText } from '../../text/use-text'
import type { TextElement } from '../../ui/input/text-control'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { Sending } from '../sending/sending'
import { openSheetForm, type SheetForm, SheetFormBody } from '../sending/sheet-form'
import styles from './comment-edit-sheet.module.css'

/**
 * Lets the reader change something of their own. Returns how the new text stands (published, in review), or undefined
 * when they leave it as it was. `save` may fail: the sheet says so and stays, with what was typed.
 */
export async function openCommentEditSheet(
  initialText: string,
  /** In characters. */
  maxLength: number,
  save: (text: string) => Promise<CommentReviewState>,
): Promise<CommentReviewState | undefined> {
  const failed = () => textNow(VarnelCommentItemText).editFailed
  const sending = new Sending<string, CommentReviewState>('CommentEditSheet', { send: save, failed })
  const state = await openSheetForm(sending, ({ form }) => <EditBody {...{ initialText, maxLength, form }} />, 360)
  if (state) tellHeldBack(state)
  return state
}

/** What is published shows for itself. */
export function tellHeldBack(state: CommentReviewState): void {
  const text = textNow(VarnelCommentItemText)
  if (state === 'pending') VarnelToast.show(text.submittedPending)
  if (state === 'rejected') VarnelToast.show(text.submittedRejected)
}

interface EditBodyProps {
  readonly initialText: string
  readonly maxLength: number
  readonly form: SheetForm<string, CommentReviewState>
}

function EditBody({ initialText, maxLength, form }: EditBodyProps) {
  const text = useText(VarnelCommentItemText)
  const input = useSignal(initialText)
  const field = useRef<TextElement>(null)
  const current = ContentTextLimits.length(input.value)
  const trimmed = input.value.trim()
  const canSave = trimmed !== '' && ContentTextLimits.fits(trimmed, maxLength)
  form.isChanged = () => input.peek() !== initialText

  useLayoutEffect(() => {
    field.current!.focus({ preventScroll: true })
    field.current!.setSelectionRange(initialText.length, initialText.length)
  }, [])

  return (
    <SheetFormBody
      form={form}
      title={text.editTitle}
      sendLabel={text.editSave}
      onSend={canSave ? () => void form.send(trimmed) : undefined}
      data-key="comment-edit-save"
    >
      <VarnelInput
        text={input}
        hint={text.editHint}
        enabled={!form.sender.isBusy.value}
        height={148}
        inputRef={field}
        onChanged={form.sender.forgetError}
        data-key="comment-edit-input"
      />
      <p class={current > maxLength ? `${styles.counter} ${styles.error}` : styles.counter}>
        {text.editCounter({ current: `${current}`, max: `${maxLength}` })}
      </p>
    </SheetFormBody>
  )
}
