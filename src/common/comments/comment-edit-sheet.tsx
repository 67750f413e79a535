import { signal, useSignal } from '@preact/signals'
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { CommentReviewState } from '../../api/comments/comment'
import { backendMessageOr } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { textNow, useText } from '../../text/use-text'
import type { TextElement } from '../../ui/input/text-control'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetFooter } from '../../ui/sheets/varnel-sheet-footer'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelToast } from '../../ui/toast/varnel-toast'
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
  const isSaving = signal(false)
  const state = await VarnelSheet.show<CommentReviewState>(
    ({ close }) => <EditBody {...{ initialText, maxLength, save, isSaving, close }} />,
    { height: 360, locked: isSaving, padding: '32px 20px 20px' },
  )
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
  readonly save: (text: string) => Promise<CommentReviewState>
  readonly isSaving: { value: boolean }
  readonly close: (state?: CommentReviewState) => void
}

function EditBody({ initialText, maxLength, save, isSaving, close }: EditBodyProps) {
  const text = useText(VarnelCommentItemText)
  const input = useSignal(initialText)
  const error = useSignal<string | null>(null)
  const field = useRef<TextElement>(null)
  const isBusy = isSaving.value
  const current = ContentTextLimits.length(input.value)
  const trimmed = input.value.trim()
  const canSave = trimmed !== '' && ContentTextLimits.fits(trimmed, maxLength)

  useLayoutEffect(() => {
    field.current!.focus({ preventScroll: true })
    field.current!.setSelectionRange(initialText.length, initialText.length)
  }, [])

  const submit = async () => {
    isSaving.value = true
    error.value = null
    try {
      close(await save(trimmed))
    } catch (thrown) {
      error.value = backendMessageOr(asFailure(thrown), textNow(VarnelCommentItemText).editFailed)
    } finally {
      isSaving.value = false
    }
  }

  return (
    <div class={styles.body}>
      <VarnelSheetHeader title={text.editTitle} compact />
      <div class={styles.field}>
        <VarnelInput
          text={input}
          hint={text.editHint}
          enabled={!isBusy}
          height={148}
          inputRef={field}
          onChanged={() => {
            error.value = null
          }}
          data-key="comment-edit-input"
        />
      </div>
      <p class={current > maxLength ? `${styles.counter} ${styles.error}` : styles.counter}>
        {text.editCounter({ current: `${current}`, max: `${maxLength}` })}
      </p>
      <VarnelSheetFooter
        error={error.value}
        isBusy={isBusy}
        other={{ label: text.editCancel, onPress: () => close() }}
        main={{
          label: text.editSave,
          onPress: canSave ? () => void submit() : undefined,
          'data-key': 'comment-edit-save',
        }}
      />
    </div>
  )
}
