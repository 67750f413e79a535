import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import { publishSteps } from '../../common/authoring/draft'
import { DraftNote } from '../../common/authoring/draft-note'
import { type PageProps, pageModule } from '../../navigation/route'
import { dropSecondTaps } from '../../navigation/second-taps'
import { reducedMotion } from '../../platform/motion-preference'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { VarnelInlineError } from '../../text/inline-error'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { InfoStep } from './info-step'
import { PreviewStep } from './preview-step'
import { PublishFlowController } from './publish-flow-controller'
import styles from './publish-flow-page.module.css'
import { PublishStep } from './publish-step'
import { StepBar } from './step-bar'
import { WriteStep } from './write-step'

type Props = PageProps<PublishFlowController>

const steps = { write: WriteStep, preview: PreviewStep, info: InfoStep, publish: PublishStep }

function PublishFlowPage({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { core } = controller
  const isPublished = core.isPublished.value
  const Step = steps[publishSteps[controller.step.value]!]
  const flow = useRef<HTMLDivElement>(null)
  const top = useRef<HTMLDivElement>(null)
  // Each step begins at its top.
  useLayoutEffect(() => top.current?.scrollIntoView({ block: 'nearest' }), [controller.step.value])
  // A double tap on the way to the last step must not publish what its author hasn't looked at.
  useEffect(() => dropSecondTaps(flow.current!, () => controller.step.peek()), [])
  // A toast says what is missing; its place may be far from the button.
  const next = () => {
    const behavior = reducedMotion.peek() ? 'instant' : 'smooth'
    flow.current!.querySelector('[data-missing="true"]')?.scrollIntoView({ block: 'center', behavior })
    void controller.next()
  }
  return (
    <div ref={flow} class={styles.flow}>
      <VarnelPage
        title={text.title}
        backLabel={text.back}
        gap={24}
        actions={!isPublished && <Actions controller={controller} />}
        foot={<Foot controller={controller} onNext={next} />}
      >
        <div ref={top} class={styles.top}>
          <StepBar current={controller.step.value} onJump={controller.goBackTo} />
        </div>
        <DraftNote draft={core.draft} onTaken={controller.read} />
        <div class={styles.step} inert={core.isPublishing.value || !core.draft.isHere.value}>
          <Step key={controller.step.value} controller={controller} />
        </div>
      </VarnelPage>
    </div>
  )
}

/** Back leads one step back: whoever is far on can leave at once. */
function Actions({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { leave } = useText(VarnelSendingText)
  const { core, step } = controller
  return (
    <>
      <VarnelButton
        label={text.saveDraft}
        variant="plain"
        onPressed={core.isClosed.value ? undefined : controller.saveNow}
        data-key="publish-flow-save"
      />
      {step.value > 0 && (
        <VarnelPressable
          class={styles.leave}
          aria-label={leave}
          onTap={core.isPublishing.value ? undefined : controller.leave}
          data-key="publish-flow-leave"
        >
          <VarnelIcon name="close" size={24} color="currentColor" />
        </VarnelPressable>
      )}
    </>
  )
}

/** What became of the last press, and the next one. */
function Foot({ controller, onNext }: Props & { readonly onNext: () => void }) {
  const text = useText(VarnelPublishFlowPageText)
  const { core, publishing, step } = controller
  const isPublished = core.isPublished.value
  const isBusy = core.isPublishing.value
  const isLast = publishSteps[step.value] === 'publish'
  const parts = publishing.parts.state.value
  const label = isPublished
    ? parts === 'failed'
      ? text.bookAppendRetry
      : text.back
    : isLast
      ? text.publish
      : text.nextStep
  return (
    <footer class={styles.foot} data-key="publish-flow-release-feedback">
      <Feedback controller={controller} />
      <div class={styles.buttons}>
        {step.value > 0 && !isPublished && (
          <VarnelButton
            label={text.previousStep}
            variant="bordered"
            size="large"
            onPressed={isBusy ? undefined : () => controller.goBackTo(step.peek() - 1)}
            data-key="publish-flow-previous"
          />
        )}
        <VarnelButton
          label={label}
          size="large"
          loading={isBusy || parts === 'appending'}
          onPressed={controller.isUploading.value || !core.draft.isHere.value ? undefined : onNext}
          data-key="publish-flow-next"
        />
      </div>
    </footer>
  )
}

function Feedback({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { core, publishing, rights } = controller
  const error = publishing.error.value
  const result = publishing.result.value
  const { state, count } = publishing.parts
  const note = text.bookAppendNote(state.value, count.value)
  const isAppending = state.value === 'appending'
  const progress = isAppending
    ? note
    : core.isPublishing.value
      ? text.publishing
      : rights.isUploadingProof.value && text.uploadingProof
  return (
    <div class={styles.feedback} aria-live="polite">
      {error && <p class={styles.error}>{VarnelInlineError.value(error)}</p>}
      {result && <p class={styles.result}>{result.isPublished ? text.livePublished : text.liveReviewHold}</p>}
      {note && !isAppending && <p class={state.value === 'failed' ? styles.error : styles.quiet}>{note}</p>}
      {progress && (
        <p class={styles.progress} data-key="publish-flow-submitting">
          <VarnelSpinner size={16} />
          {progress}
        </p>
      )}
    </div>
  )
}

export default pageModule({
  page: PublishFlowPage,
  controller: (draftId: string | undefined) => new PublishFlowController(draftId),
})
