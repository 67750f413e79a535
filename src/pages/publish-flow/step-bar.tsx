import { publishSteps } from '../../common/authoring/draft'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { useText } from '../../text/use-text'
import styles from './step-bar.module.css'

interface StepBarProps {
  readonly current: number
  /** Back to a step that was there before. */
  readonly onJump: (step: number) => void
}

/** How far the new work has come. */
export function StepBar({ current, onJump }: StepBarProps) {
  const text = useText(VarnelPublishFlowPageText)
  const last = publishSteps.length - 1
  const name = text.step(publishSteps[current]!)
  return (
    <div class={styles.bar} style={{ '--done': current / last }} data-key="publish-flow-step-bar">
      <div
        class={styles.track}
        role="img"
        aria-label={text.stepSemanticLabel({ current: current + 1, total: last + 1, name })}
      >
        {publishSteps.map((step, index) => (
          <span key={step} class={styles.dot} data-reached={index <= current} data-current={index === current} />
        ))}
      </div>
      <div class={styles.labels}>
        {publishSteps.map((step, index) =>
          index < current ? (
            <button key={step} type="button" class={styles.label} onClick={() => onJump(index)}>
              {text.step(step)}
            </button>
          ) : (
            <span key={step} class={styles.label} data-current={index === current} aria-hidden="true">
              {text.step(step)}
            </span>
          ),
        )}
      </div>
    </div>
  )
}
