import { type Signal, signal } from '@preact/signals'
import { useMemo, useState } from 'preact/hooks'
import type { ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import { type ReaderTermProblem, readerTermApi, readerTermProblems } from '../../../api/reader/reader-term-api'
import { developerLog } from '../../../core/developer-log'
import { newUuidIdempotencyKey } from '../../../core/idempotency-key'
import { find } from '../../../core/registry'
import { BackendApiError, backendMessageOr } from '../../../net/backend-api-error'
import { HttpRequestSuperseded } from '../../../net/http-failures'
import { asFailure } from '../../../platform/failure'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { VarnelReaderExplainText } from '../../../text/groups/reader/explain-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelTagChoice } from '../../../ui/controls/varnel-tag-choice'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelContainer } from '../../../ui/layout/varnel-container'
import { type SheetContentProps, VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import type { ReaderTermFeedbackTarget } from '../../session/explain/explained-text'
import styles from '../sheets/reader-sheet.module.css'
import { ReaderSheetHeading } from '../sheets/sheet-heading'

const longestNote = 200

export const ReaderTermFeedbackSheet = {
  /** Lets the reader say what is wrong with a term. Resolves to true once they have. */
  async show(target: ReaderTermFeedbackTarget): Promise<true | undefined> {
    const isSending = signal(false)
    const key = newUuidIdempotencyKey()
    const Content = ({ close }: SheetContentProps<true>) => (
      <TermFeedback target={target} idempotencyKey={key} isSending={isSending} close={close} />
    )
    return VarnelSheet.show<true>(Content, { height: 460, locked: isSending })
  },
}

interface TermFeedbackProps extends SheetContentProps<true> {
  readonly target: ReaderTermFeedbackTarget
  /** The same for every try, so that nobody reads one report twice. */
  readonly idempotencyKey: string
  readonly isSending: Signal<boolean>
}

function TermFeedback({ target, idempotencyKey, isSending, close }: TermFeedbackProps) {
  const text = useText(VarnelReaderAnnotationText)
  const explain = useText(VarnelReaderExplainText)
  const note = useMemo(() => signal(''), [])
  const [reason, setReason] = useState<ReaderTermProblem | null>(null)
  const [error, setError] = useState<{ readonly message: string; readonly note: string } | null>(null)
  const isBusy = isSending.value
  const choose = (wanted: ReaderTermProblem) => {
    setReason(wanted)
    setError(null)
  }
  const submit = async (reason: ReaderTermProblem) => {
    if (isSending.peek()) return
    isSending.value = true
    setError(null)
    const { workId, ...about } = target
    const words = [...note.peek().trim()].slice(0, longestNote).join('')
    try {
      await find(readerTermApi).submitFeedback(workId, { ...about, reason, note: words }, idempotencyKey)
      close(true)
      VarnelToast.show(text.termFeedbackSubmitted)
    } catch (thrown) {
      const failure = asFailure(thrown)
      const isOfAccount =
        failure instanceof HttpRequestSuperseded || (failure instanceof BackendApiError && failure.isSessionExpired)
      if (isOfAccount) return
      developerLog('ReaderTermFeedbackSheet', '术语问题反馈提交失败', failure)
      const isKnown = failure instanceof BackendApiError && failure.code !== 'unknown_error'
      const message = isKnown ? backendMessageOr(failure, text.termFeedbackFailed) : text.termFeedbackFailed
      setError({ message, note: note.peek() })
    } finally {
      isSending.value = false
    }
  }
  return (
    <div class={styles.sheet} data-key="reader-term-feedback-sheet">
      <ReaderSheetHeading
        title={text.termFeedbackTitle}
        closeLabel={explain.close}
        onClose={isBusy ? undefined : () => close()}
        data-key="reader-term-feedback-close"
      />
      <div class={styles.content}>
        <TermSummary mark={target.mark} />
        <VarnelTagChoice
          title={text.termFeedbackReasonLabel}
          options={readerTermProblems}
          labelOf={text.termFeedbackReason}
          chosen={reason}
          onChosen={isBusy ? undefined : choose}
          keyPrefix="reader-term-feedback-reason-"
        />
        <VarnelInput
          text={note}
          hint={text.termFeedbackNotePlaceholder}
          maxLength={longestNote}
          minLines={2}
          maxLines={4}
          enabled={!isBusy}
          data-key="reader-term-feedback-note"
        />
      </div>
      {error?.note === note.value && (
        <p class={styles.error} role="alert" data-key="reader-term-feedback-error">
          {error.message}
        </p>
      )}
      <VarnelButton
        size="large"
        label={text.termFeedbackSubmit}
        loading={isBusy}
        onPressed={reason && !isBusy ? () => void submit(reason) : undefined}
        data-key="reader-term-feedback-submit"
      />
    </div>
  )
}

function TermSummary({ mark }: { readonly mark: ReaderTermMark }) {
  const text = useText(VarnelReaderAnnotationText)
  const source = mark.sourceCounterpart
  const target = mark.targetCounterpart
  return (
    <VarnelContainer padding="12px 16px" radius="var(--radius)" line={null}>
      <p class={styles.strong}>{mark.displayTitle}</p>
      {source !== null && <p class={styles.label}>{text.termSourceLine({ text: source })}</p>}
      {target !== null && <p class={styles.label}>{text.termTargetLine({ text: target })}</p>}
    </VarnelContainer>
  )
}
