import type { Signal } from '@preact/signals'
import { useState } from 'preact/hooks'
import type { ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import { type ReaderTermProblem, readerTermApi, readerTermProblems } from '../../../api/reader/reader-term-api'
import { Sending } from '../../../common/sending/sending'
import { typedText } from '../../../common/sending/typed-text'
import { find } from '../../../core/registry'
import { BackendApiError } from '../../../net/backend-api-error'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { VarnelReaderExplainText } from '../../../text/groups/reader/explain-text'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { textNow, useText } from '../../../text/use-text'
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

interface TermProblem {
  readonly reason: ReaderTermProblem
  readonly note: string
}

export const ReaderTermFeedbackSheet = {
  /** Lets the reader say what is wrong with a term. Resolves to true once they have. */
  async show({ workId, ...about }: ReaderTermFeedbackTarget): Promise<true | undefined> {
    const failed = () => textNow(VarnelReaderAnnotationText).termFeedbackFailed
    const sending = new Sending<TermProblem, void>('ReaderTermFeedbackSheet', {
      send: (problem, key) => find(readerTermApi).submitFeedback(workId, { ...about, ...problem }, key),
      explain: (failure) => (failure instanceof BackendApiError && failure.code === 'unknown_error' ? failed() : null),
      failed,
    })
    const note = typedText(`term.${workId}.${about.mark.nodeId}`)
    const Content = ({ close }: SheetContentProps<true>) => (
      <TermFeedback mark={about.mark} note={note} sending={sending} close={close} />
    )
    return VarnelSheet.show<true>(Content, { height: 460, locked: sending.isBusy })
  },
}

interface TermFeedbackProps extends SheetContentProps<true> {
  readonly mark: ReaderTermMark
  readonly note: Signal<string>
  readonly sending: Sending<TermProblem, void>
}

function TermFeedback({ mark, note, sending, close }: TermFeedbackProps) {
  const text = useText(VarnelReaderAnnotationText)
  const explain = useText(VarnelReaderExplainText)
  const [reason, setReason] = useState<ReaderTermProblem | null>(null)
  const isBusy = sending.isBusy.value
  const error = sending.words
  const choose = (wanted: ReaderTermProblem) => {
    setReason(wanted)
    sending.forgetError()
  }
  const submit = async (reason: ReaderTermProblem) => {
    const words = [...note.peek().trim()].slice(0, longestNote).join('')
    if ((await sending.run({ reason, note: words }))?.end !== 'done') return
    note.value = ''
    close(true)
    VarnelToast.show(text.termFeedbackSubmitted)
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
        <TermSummary mark={mark} />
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
          onChanged={sending.forgetError}
          data-key="reader-term-feedback-note"
        />
      </div>
      {error && (
        <p class={styles.error} role="alert" data-key="reader-term-feedback-error">
          {error}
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
  const { noteSource } = useText(VarnelReaderPageText)
  const source = mark.sourceCounterpart
  const target = mark.targetCounterpart
  return (
    <VarnelContainer padding="12px 16px" radius="var(--radius)" line={null}>
      <p class={styles.strong}>{mark.displayTitle}</p>
      {source !== null && <p class={styles.label}>{noteSource({ text: source })}</p>}
      {target !== null && <p class={styles.label}>{text.termTargetLine({ text: target })}</p>}
    </VarnelContainer>
  )
}
