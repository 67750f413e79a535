import { backendMessageOr } from '../../../net/backend-api-error'
import { VarnelClassificationText } from '../../../text/groups/book-detail/classification-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import type { CreatorWorkController } from './work-controller'
import styles from './work-page.module.css'

/** What kind of book it is, as the catalogue has found out. */
export function ClassificationSection({ controller }: { readonly controller: CreatorWorkController }) {
  const text = useText(VarnelClassificationText)
  const { classification, facts } = controller
  const job = classification.job.value
  const failure = classification.failure.value
  const trouble = classification.starting.words ?? (failure && backendMessageOr(failure, text.failed))
  return (
    <section class={styles.section}>
      <h2 class={styles.heading}>{text.identifyTitle}</h2>
      <p class={styles.quiet}>{text.identifyHint}</p>
      {job && (
        <div class={styles.job} role="status">
          <p>{text.jobStatus(job.status)}</p>
          {!job.sourceCurrent && job.status !== 'not_assessed' && <p class={styles.quiet}>{text.sourceChanged}</p>}
          {job.sampleCount > 0 && (
            <p class={styles.quiet}>
              {text.sampleSummary({
                samples: job.sampleCount,
                units: job.sampledUtf16,
                candidates: job.candidateCount,
              })}
            </p>
          )}
          {job.sourceCurrent && job.adoptedKeys.length > 0 && (
            <div class={styles.tags}>
              {job.adoptedKeys.map((key) => (
                <VarnelTag key={key} label={classification.labelOf(key)} muted />
              ))}
            </div>
          )}
        </div>
      )}
      {trouble && (
        <p class={styles.warning} role="alert">
          {trouble}
        </p>
      )}
      <div class={styles.buttonRow}>
        <VarnelButton
          label={text.identify}
          size="small"
          loading={classification.starting.isBusy.value}
          onPressed={classification.canStart.value ? () => void classification.start() : undefined}
          data-key="start-classification"
        />
        <VarnelButton
          label={text.refreshStatus}
          variant="bordered"
          size="small"
          onPressed={classification.isLoading.value ? undefined : () => void classification.load()}
          data-key="refresh-classification"
        />
      </div>
      {facts.isChanged.value && <p class={styles.quiet}>{text.saveFirst}</p>}
    </section>
  )
}
