import type { ReadonlySignal, Signal } from '@preact/signals'
import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks'
import { ReaderExplainProblem, type ReaderExplainRecord } from '../../../api/reader/explain-record'
import type { AnyExplainRequest } from '../../../api/reader/explain-request'
import { typedText } from '../../../common/sending/typed-text'
import { developerLog } from '../../../core/developer-log'
import { BackendApiError, backendMessageOr } from '../../../net/backend-api-error'
import { asFailure } from '../../../platform/failure'
import { VarnelReaderExplainText } from '../../../text/groups/reader/explain-text'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelTagChoice } from '../../../ui/controls/varnel-tag-choice'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelQuoteCard } from '../../../ui/layout/varnel-quote-card'
import { type SheetContentProps, VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { copyReaderText } from '../../engine/selection/copy-reader-text'
import type { ReaderExplainSession } from '../../session/explain/explain-session'
import styles from '../sheets/reader-sheet.module.css'
import { ReaderSheetHeading } from '../sheets/sheet-heading'
import { ExplanationBody } from './explanation-body'

interface ExplainSheetOptions {
  readonly session: ReaderExplainSession
  /** The text has changed since it was selected: brings the new one. */
  readonly onReloadChapter: () => void
  /** Guests can only read what others had explained. */
  readonly canFeedback?: boolean
  readonly closeWhen?: ReadonlySignal<boolean>
}

export const ReaderExplainSheet = {
  /** Asks what a passage means. */
  show: (request: AnyExplainRequest, options: ExplainSheetOptions): Promise<void> =>
    present(options, () => options.session.open(request)),

  /** Shows an explanation that was made earlier. */
  showRecord: (record: ReaderExplainRecord, options: ExplainSheetOptions & { readonly isPersonal?: boolean }) =>
    present(options, () => options.session.reopen(record, options.isPersonal)),
}

async function present(options: ExplainSheetOptions, open: () => void): Promise<void> {
  const { session, closeWhen } = options
  if (closeWhen?.peek()) return
  open()
  const Content = ({ close }: SheetContentProps<void>) => <ExplainSheet {...options} close={close} />
  await VarnelSheet.show(Content, { height: 520, closeWhen, locked: session.isDeleting })
  session.close()
}

interface ExplainSheetProps extends ExplainSheetOptions, SheetContentProps<void> {}

function ExplainSheet({ session, onReloadChapter, canFeedback = true, closeWhen, close }: ExplainSheetProps) {
  const text = useText(VarnelReaderExplainText)
  const { explanation } = useText(VarnelReaderPageText)
  const [isFormOpen, setIsFormOpen] = useState(false)
  // Stays while the form is folded away.
  const [problem, setProblem] = useState<ReaderExplainProblem | null>(null)
  const shown = session.shown.value
  const requestId = shown?.explanation?.requestId ?? ''
  const comment = useMemo(() => typedText(`explanation.${requestId}`), [requestId])
  const isReady = shown?.phase === 'ready'
  const isDeleting = session.isDeleting.value
  const isBusy = isDeleting || session.isSendingFeedback.value
  const hasVerdict = session.verdict.value !== null
  const { dailyFreeUses, usedToday } = session.quota.value ?? { dailyFreeUses: null, usedToday: 0 }
  const knowsRest = canFeedback && dailyFreeUses !== null && shown?.phase !== 'dailyLimit'
  const reload = () => {
    close()
    onReloadChapter()
  }
  const rate = async (isHelpful: boolean) => {
    if (!(await session.sendFeedback(isHelpful, problem, comment.peek()))) return VarnelToast.show(text.feedbackFailed)
    comment.value = ''
    setIsFormOpen(false)
  }
  return (
    <div class={styles.sheet} data-key="reader-explain-sheet">
      <ReaderSheetHeading
        title={explanation}
        closeLabel={text.close}
        onClose={isDeleting ? undefined : () => close()}
        data-key="reader-explain-close"
      />
      <div class={styles.content}>
        {shown && <VarnelQuoteCard quote={shown.words} maxLines={3} />}
        <ExplanationBody session={session} onReload={reload} />
        {isReady && canFeedback && isFormOpen && !hasVerdict && (
          <ProblemForm {...{ problem, setProblem, comment, isBusy }} onSubmit={() => void rate(false)} />
        )}
      </div>
      {(isReady || knowsRest) && (
        <div class={`${styles.row} ${styles.small}`}>
          <span>{isReady && text.notice}</span>
          {knowsRest && <span>{text.remaining(Math.max(dailyFreeUses - usedToday, 0))}</span>}
        </div>
      )}
      {isReady && (
        <div class={styles.actions}>
          <VarnelButton
            variant="bordered"
            label={text.copy}
            onPressed={isDeleting ? undefined : () => void copyReaderText(shown.explanation?.explanation ?? '')}
            data-key="reader-explain-copy"
          />
          {canFeedback && !hasVerdict && (
            <>
              <VarnelButton
                variant="bordered"
                label={text.helpful}
                loading={session.isSendingFeedback.value && !isFormOpen}
                onPressed={isBusy ? undefined : () => void rate(true)}
                data-key="reader-explain-helpful"
              />
              <VarnelButton
                variant="bordered"
                label={text.problem}
                onPressed={isBusy ? undefined : () => setIsFormOpen(!isFormOpen)}
                data-key="reader-explain-problem"
              />
            </>
          )}
          {canFeedback && hasVerdict && (
            <p class={styles.small} role="status">
              {text.thanks}
            </p>
          )}
          {canFeedback && shown.explanation?.canDelete && (
            <VarnelButton
              variant="danger"
              label={text.delete}
              loading={isDeleting}
              onPressed={isBusy ? undefined : () => void confirmDelete(session, close, closeWhen)}
              data-key="reader-explain-delete"
            />
          )}
        </div>
      )}
    </div>
  )
}

interface ProblemFormProps {
  readonly problem: ReaderExplainProblem | null
  readonly setProblem: (problem: ReaderExplainProblem) => void
  readonly comment: Signal<string>
  readonly isBusy: boolean
  readonly onSubmit: () => void
}

function ProblemForm({ problem, setProblem, comment, isBusy, onSubmit }: ProblemFormProps) {
  const text = useText(VarnelReaderExplainText)
  const form = useRef<HTMLDivElement>(null)
  // It opens below a text that may fill the sheet.
  useLayoutEffect(() => form.current!.scrollIntoView({ block: 'nearest' }), [])
  return (
    <div ref={form} class={styles.form}>
      <VarnelTagChoice
        title={text.problemTitle}
        options={Object.values(ReaderExplainProblem)}
        labelOf={text.reason}
        chosen={problem}
        onChosen={isBusy ? undefined : setProblem}
        keyPrefix="reader-explain-reason-"
      />
      <VarnelInput
        text={comment}
        hint={text.notePlaceholder}
        maxLength={200}
        enabled={!isBusy}
        data-key="reader-explain-note"
      />
      <VarnelButton
        label={text.submit}
        loading={isBusy}
        onPressed={problem && !isBusy ? onSubmit : undefined}
        data-key="reader-explain-submit"
      />
    </div>
  )
}

async function confirmDelete(session: ReaderExplainSession, close: () => void, closeWhen?: ReadonlySignal<boolean>) {
  const text = textNow(VarnelReaderExplainText)
  const hasAgreed = await VarnelSheet.confirm({
    title: text.deleteConfirmTitle,
    message: text.deleteConfirmMessage,
    confirmLabel: text.deleteConfirmAction,
    cancelLabel: text.deleteCancel,
    danger: true,
    closeWhen,
  })
  if (!hasAgreed || closeWhen?.peek()) return
  try {
    await session.delete()
  } catch (thrown) {
    const failure = asFailure(thrown)
    developerLog('ReaderExplainSession', 'AI 解释删除失败', failure)
    if (failure instanceof BackendApiError && failure.isSessionExpired) return
    const isKnown = failure instanceof BackendApiError && failure.code !== 'unknown_error'
    return VarnelToast.show(isKnown ? backendMessageOr(failure, text.deleteFailed) : text.deleteFailed)
  }
  close()
  VarnelToast.show(text.deleted)
}
