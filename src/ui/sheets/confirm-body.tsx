/*
 * Lays out a question with an optional message and two buttons, and reports the answer through
 * callbacks without closing anything itself. The heading takes its id from `SheetTitleId`, so the
 * panel around it is named by the question.
 */
import { useContext } from 'preact/hooks'
import { VarnelButton } from '../controls/varnel-button'
import styles from './confirm-body.module.css'
import { SheetTitleId } from './sheet-title-id'

export interface ConfirmTexts {
  readonly title: string
  readonly message?: string
  readonly confirmLabel: string
  readonly cancelLabel: string
  /** Marks something that cannot be taken back. */
  readonly danger?: boolean
  /** For long labels: they wrap, and the buttons scroll with the texts. */
  readonly scrollActions?: boolean
}

interface ConfirmBodyProps extends ConfirmTexts {
  readonly onConfirm: () => void
  /**
   * `VarnelSheet.confirm` closes with nothing here, so its caller cannot tell a cancel from a
   * sheet that was dismissed.
   */
  readonly onCancel: () => void
}

export function ConfirmBody(props: ConfirmBodyProps) {
  const { title, message, danger = false, scrollActions = false } = props
  // Without `scrollActions` the scrolling style goes to the texts alone, and the buttons stay out
  // of it.
  return (
    <>
      <div class={scrollActions ? styles.texts : `${styles.texts} ${styles.scrolling}`}>
        <h2 id={useContext(SheetTitleId)} class={styles.title}>
          {title}
        </h2>
        {message && <p class={styles.message}>{message}</p>}
      </div>
      <div class={styles.actions}>
        <VarnelButton
          label={props.confirmLabel}
          onPressed={props.onConfirm}
          variant={danger ? 'danger' : 'filled'}
          size="large"
          multiline={scrollActions}
        />
        <VarnelButton
          label={props.cancelLabel}
          onPressed={props.onCancel}
          variant="bordered"
          size="large"
          multiline={scrollActions}
        />
      </div>
    </>
  )
}
