import type { ReadonlySignal } from '@preact/signals'
import type { ComponentChildren, ComponentType } from 'preact'
import { PageController } from '../../navigation/page-controller'
import type { Sent } from '../../net/sent'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { useText } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetFooter } from '../../ui/sheets/varnel-sheet-footer'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import type { Length } from '../../ui/theme/length'
import styles from './sheet-form.module.css'

/** As much of a `Sending` as a form needs. */
export interface FormSender<R, T> {
  readonly isBusy: ReadonlySignal<boolean>
  /** Why it wasn't sent. */
  readonly words: string | null
  readonly forgetError: () => void
  readonly run: (request: R) => Promise<Sent<T> | null>
}

/** What is written in a sheet and then sent. Meanwhile the sheet can't be closed; it stays when the server refuses. */
export class SheetForm<R = never, T = unknown> extends PageController {
  /** For fields that live nowhere else: then the reader is asked before they are lost. */
  isChanged = (): boolean => false
  /** The sheet hands it in. */
  leave: (answer?: T) => void = () => {}

  constructor(readonly sender: FormSender<R, T>) {
    super()
  }

  override hasChanges(): boolean {
    return this.isChanged()
  }

  send = async (request: R): Promise<void> => {
    const sent = await this.sender.run(request)
    if (sent?.end === 'done') this.leave(sent.answer)
  }
}

/** What the server answered to what was written, or undefined when the reader left it. */
export function openSheetForm<R, T>(
  sender: FormSender<R, T>,
  Fields: ComponentType<{ readonly form: SheetForm<R, T> }>,
  height: Length = 520,
): Promise<T | undefined> {
  const form = new SheetForm(sender)
  return VarnelSheet.show<T>(
    ({ close }) => {
      form.leave = close
      return <Fields form={form} />
    },
    { height, controller: form, locked: sender.isBusy, padding: '32px 20px 20px' },
  )
}

interface SheetFormBodyProps {
  readonly form: { readonly sender: Pick<FormSender<never, unknown>, 'isBusy' | 'words'>; readonly leave: () => void }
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
        error={form.sender.words}
        isBusy={form.sender.isBusy.value}
        other={otherAction ?? { label: text.editCancel, onPress: () => form.leave() }}
        main={{ label: sendLabel, onPress: onSend, 'data-key': rest['data-key'] }}
      />
    </div>
  )
}
