import { signal } from '@preact/signals'
import type { ComponentChildren, ComponentType } from 'preact'
import { backendMessageOr } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { useText } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetFooter } from '../../ui/sheets/varnel-sheet-footer'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import styles from './sheet-form.module.css'

/** What is written in a sheet and then sent. Meanwhile the sheet can't be closed; it stays when the server refuses. */
export class SheetForm {
  readonly isBusy = signal(false)
  readonly error = signal<string | null>(null)
  /** The sheet hands it in. */
  close: (isDone?: true) => void = () => {}

  /** A change of the text takes the error away. */
  readonly forgetError = (): void => {
    this.error.value = null
  }

  /** `request` may answer with what went wrong; `failed` is said where a failure has no words of its own. */
  async send(request: () => Promise<unknown>, failed: string): Promise<void> {
    if (this.isBusy.peek()) return
    this.isBusy.value = true
    this.error.value = null
    try {
      const refusal = await request()
      if (typeof refusal === 'string') this.error.value = refusal
      else this.close(true)
    } catch (thrown) {
      this.error.value = backendMessageOr(asFailure(thrown), failed)
    } finally {
      this.isBusy.value = false
    }
  }
}

/** True when what was written has been taken. */
export async function openSheetForm(Fields: ComponentType<{ readonly form: SheetForm }>): Promise<boolean> {
  const form = new SheetForm()
  const isDone = await VarnelSheet.show<true>(
    ({ close }) => {
      form.close = close
      return <Fields form={form} />
    },
    { height: 520, locked: form.isBusy, padding: '32px 20px 20px' },
  )
  return isDone === true
}

interface SheetFormBodyProps {
  readonly form: SheetForm
  readonly title: string
  /** The fields. */
  readonly children: ComponentChildren
  readonly sendLabel: string
  /** Left out while there is nothing that could be sent. */
  readonly onSend?: () => void
  /** In place of a way out, such as for deleting what is changed here. */
  readonly otherAction?: { readonly label: string; readonly onPress: () => void; readonly 'data-key': string }
  readonly 'data-key': string
}

export function SheetFormBody({ form, title, children, sendLabel, onSend, otherAction, ...rest }: SheetFormBodyProps) {
  const text = useText(VarnelCommentItemText)
  return (
    <div class={styles.form}>
      <VarnelSheetHeader title={title} compact />
      <div class={styles.fields}>{children}</div>
      <VarnelSheetFooter
        error={form.error.value}
        isBusy={form.isBusy.value}
        other={otherAction ?? { label: text.editCancel, onPress: () => form.close() }}
        main={{ label: sendLabel, onPress: onSend, 'data-key': rest['data-key'] }}
      />
    </div>
  )
}
