import { useMemo } from 'preact/hooks'
import { typedText } from '../../../common/sending/typed-text'
import { BackendApiError, backendMessageOr } from '../../../net/backend-api-error'
import { asFailure, type Failure } from '../../../platform/failure'
import { VarnelReaderRetranslationText } from '../../../text/groups/reader/retranslation-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { type SheetContentProps, VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import type { ReaderRetranslationTarget } from '../../session/reader-retranslation'
import type { ReaderRetranslationSession } from '../../session/retranslation/retranslation-session'
import styles from '../sheets/reader-sheet.module.css'
import { RetranslationComposeActions, RetranslationForm } from './retranslation-form'
import { RetranslationResult, RetranslationResultActions } from './retranslation-result'

interface RetranslationSheetOptions {
  readonly session: ReaderRetranslationSession
  /** The text has changed since it was translated: brings the new one. */
  readonly onReloadChapter: () => void
  /** Where chapters can't be shown in another wording, a result can only be looked at. */
  readonly canAdopt?: boolean
  /** Told of the new words, when the reader wants to write to us about them. */
  readonly onCorrection?: (words: string) => void
}

export const ReaderRetranslationSheet = {
  /** Has paragraphs translated anew, and lets the reader choose between the rounds. */
  async show(target: ReaderRetranslationTarget, options: RetranslationSheetOptions): Promise<void> {
    const { session } = options
    session.open(target.range, target.chosen)
    const Content = ({ close }: SheetContentProps<void>) => (
      <RetranslationSheet {...options} target={target} close={close} />
    )
    await VarnelSheet.show(Content, { height: 600 })
    session.close()
  },
}

interface RetranslationSheetProps extends RetranslationSheetOptions, SheetContentProps<void> {
  readonly target: ReaderRetranslationTarget
}

const isSourceChanged = (failure: Failure | null) =>
  failure instanceof BackendApiError && failure.code === 'retranslation_source_changed'

/** Whether the same request may fare better in a moment. */
const isPassing = (failure: Failure | null) =>
  !(failure instanceof BackendApiError) ||
  !failure.httpStatus ||
  failure.httpStatus >= 500 ||
  failure.code === 'retranslation_in_progress'

function RetranslationSheet(props: RetranslationSheetProps) {
  const { session, target, onReloadChapter, canAdopt = true, onCorrection, close } = props
  const text = useText(VarnelReaderRetranslationText)
  const { chapterId, paragraphStart } = target.range
  const wish = useMemo(() => typedText(`retranslation.${chapterId}.${paragraphStart}`), [])
  const phase = session.flow.value?.phase
  const reload = () => {
    close()
    onReloadChapter()
  }
  const choose = async (save: () => Promise<boolean>) => {
    try {
      if (await save()) close()
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (isSourceChanged(failure)) reload()
      else VarnelToast.show(backendMessageOr(failure, textNow(VarnelReaderRetranslationText).actionFailed))
    }
  }
  const submit = () => {
    const words = wish.peek()
    // What was written since stays.
    void session.submit(words, () => {
      if (wish.peek() === words) wish.value = ''
    })
  }
  const correct = () => {
    const words = session.flow.peek()?.shown?.paragraphs ?? target.texts
    close()
    onCorrection?.(words.join('\n'))
  }
  return (
    <div class={styles.sheet} data-key="reader-retranslation-sheet">
      <VarnelSheetHeader title={text.title} />
      <div class={styles.content}>
        {phase === 'compose' && <RetranslationForm session={session} target={target} wish={wish} />}
        {phase === 'ready' && <RetranslationResult session={session} />}
        {phase !== 'compose' && phase !== 'ready' && <Waiting session={session} onReload={reload} />}
      </div>
      {phase === 'compose' && <RetranslationComposeActions session={session} onSubmit={submit} />}
      {phase === 'ready' && (
        <RetranslationResultActions
          session={session}
          onDiscard={() => close()}
          onAdopt={canAdopt ? () => void choose(session.adopt) : undefined}
          onRestore={canAdopt ? () => void choose(session.restore) : undefined}
        />
      )}
      {phase === 'ready' && onCorrection && (
        <div class={styles.quiet}>
          <VarnelButton
            variant="plain"
            size="small"
            label={text.correctionPrompt}
            onPressed={session.isChoosing.value ? undefined : correct}
            data-key="reader-retranslation-submit-correction"
          />
        </div>
      )}
    </div>
  )
}

interface WaitingProps {
  readonly session: ReaderRetranslationSession
  readonly onReload: () => void
}

/** While there is no translation to show: that it is on its way, or what stands in its way. */
function Waiting({ session, onReload }: WaitingProps) {
  const text = useText(VarnelReaderRetranslationText)
  const flow = session.flow.value
  // The reader has lost the text, or their account, meanwhile.
  if (!flow) return <VarnelPageState compact title={text.unavailable} />
  const { phase, failure } = flow
  const retry = () => void session.retry()
  if (phase === 'slow') {
    const action = { label: text.checkAgain, onPress: () => void session.checkAgain() }
    return <VarnelPageState compact title={text.slow} action={action} />
  }
  if (phase === 'failed' || phase === 'unknown') {
    return <VarnelPageState compact title={text[phase]} action={{ label: text.retranslateAgain, onPress: retry }} />
  }
  if (phase === 'error') {
    const message = backendMessageOr(failure, text.unavailable)
    const action = isSourceChanged(failure)
      ? { label: text.reloadChapter, onPress: onReload }
      : isPassing(failure)
        ? { label: text.retry, onPress: retry, 'data-key': 'reader-retranslation-retry' }
        : undefined
    return <VarnelPageState compact title={message} action={action} />
  }
  return (
    <>
      <VarnelSkeletonGroup>
        <div class={styles.waiting} data-key="reader-retranslation-skeleton">
          <VarnelSkeleton height={10} />
          <VarnelSkeleton height={10} />
          <VarnelSkeleton height={10} width="60%" />
        </div>
      </VarnelSkeletonGroup>
      {phase === 'generating' && (
        <p class={styles.message} role="status">
          {text.generating}
        </p>
      )}
    </>
  )
}
