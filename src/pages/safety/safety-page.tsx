import type { ComponentChild } from 'preact'
import type { SafetyTarget } from '../../api/safety/safety-target'
import { type PageProps, pageModule } from '../../navigation/route'
import { SafetyText } from '../../text/groups/account/safety-text'
import { VarnelInlineError } from '../../text/inline-error'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelDivider } from '../../ui/layout/varnel-divider'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { SafetyController } from './safety-controller'
import styles from './safety-page.module.css'
import { SafetyReportForm } from './safety-report-form'

type Props = PageProps<SafetyController>

function SafetyPage({ controller }: Props) {
  const text = useText(SafetyText)
  const { target } = controller
  return (
    <VarnelPage title={text.title} backLabel={text.back}>
      <Standing controller={controller} />
      {target && <SafetyReportForm controller={controller} target={target} />}
      <VarnelDivider />
      <Reports controller={controller} />
      <VarnelDivider />
      <BlockedUsers controller={controller} />
    </VarnelPage>
  )
}

/** Whether what is shown can be relied on, and a way to make sure. */
function Standing({ controller }: Props) {
  const text = useText(SafetyText)
  const isLoading = controller.isLoading.value
  const isUncertain = controller.isUncertain.value
  const error = controller.error.value
  return (
    <div class={styles.standing}>
      <div class={styles.messages} role="alert">
        {isLoading && <VarnelSkeleton height={10} />}
        {isUncertain && <p>{text.unknown}</p>}
        {error && !isUncertain && <p class={styles.error}>{VarnelInlineError.value(error)}</p>}
      </div>
      <VarnelButton
        label={text.refresh}
        variant="plain"
        size="small"
        onPressed={isLoading || controller.sending.value ? undefined : controller.loadRecords}
        data-key="safety-refresh"
      />
    </div>
  )
}

interface RecordsProps extends Props {
  readonly title: string
  readonly emptyText: string
  readonly rows: readonly ComponentChild[]
  readonly 'data-key': string
}

const Records = ({ controller, title, emptyText, rows, ...rest }: RecordsProps) => (
  <section class={styles.section}>
    <h2 class={styles.heading}>{title}</h2>
    {rows.length > 0 && <VarnelSettingGroup {...rest}>{rows}</VarnelSettingGroup>}
    {rows.length === 0 && controller.hasLoaded.value && <p class={styles.note}>{emptyText}</p>}
  </section>
)

function Reports({ controller }: Props) {
  const text = useText(SafetyText)
  const rows = controller.reports.value.map(({ reportId, target, reason, status, resolution }) => (
    <VarnelSettingRow
      key={reportId}
      title={`${text.target(target.type)} · ${text.reasonLabel(reason)}`}
      subtitle={text.state(resolution ?? status)}
    />
  ))
  return (
    <Records
      controller={controller}
      title={text.records}
      emptyText={text.emptyReports}
      rows={rows}
      data-key="safety-reports"
    />
  )
}

function BlockedUsers({ controller }: Props) {
  const text = useText(SafetyText)
  const rows = controller.blockedUserIds.value.map((userId) => (
    <VarnelSettingRow
      key={userId}
      title={text.account({ id: userId.slice(0, 8) })}
      trailing={
        <VarnelButton
          label={text.unblock}
          variant="plain"
          size="small"
          loading={controller.isChangingBlockOf(userId)}
          onPressed={controller.canBlock.value ? () => controller.setBlocked(userId, false) : undefined}
        />
      }
    />
  ))
  return (
    <Records
      controller={controller}
      title={text.blocked}
      emptyText={text.emptyBlocked}
      rows={rows}
      data-key="safety-blocked"
    />
  )
}

export default pageModule({
  page: SafetyPage,
  controller: (target: SafetyTarget | undefined) => new SafetyController(target ?? null),
})
