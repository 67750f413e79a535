import { ReportReason } from '../../api/safety/content-report'
import type { SafetyTarget } from '../../api/safety/safety-target'
import { SafetyText } from '../../text/groups/account/safety-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { maxDetailsLength, type SafetyController } from './safety-controller'
import styles from './safety-page.module.css'

interface Props {
  readonly controller: SafetyController
}

/** Reports the target, and blocks whoever is behind it. */
export function SafetyReportForm({ controller, target }: Props & { readonly target: SafetyTarget }) {
  const text = useText(SafetyText)
  return (
    <section class={styles.section} data-key="safety-form">
      <h2 class={styles.heading}>
        {text.report} · {text.target(target.type)}
      </h2>
      {controller.alreadyReported.value ? (
        <p class={styles.submitted} role="status">
          {text.submitted}
        </p>
      ) : (
        <Report controller={controller} />
      )}
      {controller.blockableUserId && <Block controller={controller} userId={controller.blockableUserId} />}
    </section>
  )
}

function Report({ controller }: Props) {
  const text = useText(SafetyText)
  const reason = controller.reason.value
  const isSending = controller.sending.value !== null
  return (
    <>
      <VarnelSettingRow
        title={text.reason}
        value={reason ? text.reasonLabel(reason) : undefined}
        onTap={isSending ? undefined : () => void pickReason(controller)}
        data-key="safety-reason"
      />
      <VarnelInput
        text={controller.details}
        label={text.details}
        maxLength={maxDetailsLength}
        minLines={3}
        maxLines={6}
        enabled={!isSending}
        data-key="safety-details"
      />
      <VarnelButton
        label={text.submit}
        size="large"
        loading={controller.isReporting}
        onPressed={controller.canSubmit.value ? controller.submit : undefined}
        data-key="safety-submit"
      />
    </>
  )
}

async function pickReason({ reason }: SafetyController): Promise<void> {
  const text = textNow(SafetyText)
  const options = Object.values(ReportReason).map((value) => ({ value, label: text.reasonLabel(value) }))
  const picked = await VarnelSheet.options({ title: text.reason, options, selected: reason.peek() })
  if (picked) reason.value = picked
}

function Block({ controller, userId }: Props & { readonly userId: string }) {
  const text = useText(SafetyText)
  const isBlocked = controller.isBlocked(userId)
  return (
    <>
      <p class={styles.note}>{text.blockDescription}</p>
      <VarnelButton
        label={isBlocked ? text.unblock : text.block}
        variant={isBlocked ? 'bordered' : 'danger'}
        size="large"
        loading={controller.isChangingBlockOf(userId)}
        onPressed={controller.canBlock.value ? () => controller.setBlocked(userId, !isBlocked) : undefined}
        data-key="safety-block"
      />
    </>
  )
}
