import { computed, signal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import type { AuthorPayoutRequest, AuthorRevenueSummary } from '../../api/publishing/author-revenue'
import { authorWorkApi } from '../../api/publishing/author-work-api'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelCreatorRevenuePageText } from '../../text/groups/create-center/creator-revenue-text'
import { VarnelProfilePageText } from '../../text/groups/profile/profile-text'
import { useText } from '../../text/use-text'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import styles from './creator-benefits-page.module.css'

/** What readers have paid for an author's works, and what of it was paid out. */
class CreatorBenefitsController extends PageController {
  private readonly api = find(authorWorkApi)
  private readonly summaryLoads = this.latest()
  private readonly payoutLoads = this.latest()
  readonly summary = signal<AuthorRevenueSummary | null>(null)
  readonly payouts = signal<readonly AuthorPayoutRequest[] | null>(null)

  constructor() {
    super()
    void this.load()
  }

  readonly hasFailed = computed(
    () => !this.summary.value && !this.summaryLoads.busy.value && this.summaryLoads.failure.value !== null,
  )
  readonly havePayoutsFailed = computed(() => !this.payouts.value && this.payoutLoads.failure.value !== null)

  load = async (): Promise<void> => {
    await Promise.all([
      this.summaryLoads.run(this.api.revenueSummary().ask, (summary) => {
        this.summary.value = summary
      }),
      this.payoutLoads.run(this.api.payoutRequests().ask, (payouts) => {
        this.payouts.value = payouts
      }),
    ])
  }

  /** False when it failed while there is something to show. */
  refresh = async (): Promise<boolean> => {
    await this.load()
    return !this.summary.peek() || [this.summaryLoads, this.payoutLoads].every(({ failure }) => !failure.peek())
  }
}

type Props = PageProps<CreatorBenefitsController>

function CreatorBenefitsPage({ controller }: Props) {
  const text = useText(VarnelCreatorRevenuePageText)
  const { serviceTitle } = useText(VarnelProfilePageText)
  const summary = controller.summary.value
  const refresh = async () => {
    if (!(await controller.refresh())) VarnelToast.show(text.refreshFailed)
  }
  const retry = { label: text.retry, onPress: () => void controller.load() }
  return (
    <VarnelPage title={serviceTitle('creatorBenefits')} backLabel={text.back} gap={24} onRefresh={refresh}>
      {controller.hasFailed.value && <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />}
      {!summary && !controller.hasFailed.value && <PageSkeleton />}
      {summary && (
        <>
          <Overview summary={summary} />
          <Breakdown summary={summary} />
          <Works summary={summary} />
          <Payouts controller={controller} />
        </>
      )}
    </VarnelPage>
  )
}

interface SummaryProps {
  readonly summary: AuthorRevenueSummary
}

function useMoney(currency: string) {
  const text = useText(VarnelCreatorRevenuePageText)
  return (micros: number) => text.moneyOf(micros, currency || text.currencyUnknown)
}

function Overview({ summary }: SummaryProps) {
  const text = useText(VarnelCreatorRevenuePageText)
  const money = useMoney(summary.currency)
  const { generatedAt, payoutAvailableMicros, netMicros, unsettledNetMicros } = summary
  const cells = [
    [text.available, payoutAvailableMicros],
    [text.net, netMicros],
    [text.unsettled, unsettledNetMicros],
  ] as const
  return (
    <section class={styles.overview}>
      <p class={styles.quiet}>{text.description}</p>
      {generatedAt && <p class={styles.quiet}>{text.updated({ time: VarnelFormat.relativeTime(generatedAt) })}</p>}
      <dl class={styles.cells}>
        {cells.map(([label, micros]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{money(micros)}</dd>
          </div>
        ))}
      </dl>
    </section>
  )
}

function Breakdown({ summary }: SummaryProps) {
  const text = useText(VarnelCreatorRevenuePageText)
  const money = useMoney(summary.currency)
  return (
    <VarnelSettingGroup title={text.breakdownTitle}>
      <VarnelSettingRow title={text.gross} value={money(summary.grossMicros)} />
      <VarnelSettingRow title={text.refund} value={money(summary.refundMicros)} />
      <VarnelSettingRow title={text.settled} value={money(summary.settledNetMicros)} />
      <VarnelSettingRow title={text.paidOrders} value={`${summary.paidOrderCount}`} />
    </VarnelSettingGroup>
  )
}

function Works({ summary }: SummaryProps) {
  const text = useText(VarnelCreatorRevenuePageText)
  const money = useMoney(summary.currency)
  return (
    <VarnelSettingGroup title={text.worksTitle}>
      {summary.works.length === 0 && <VarnelPageState title={text.worksEmpty} compact />}
      {summary.works.map(({ title, paidOrderCount, netMicros }, place) => (
        <VarnelSettingRow
          key={place}
          title={title || text.untitledWork}
          subtitle={text.workOrders(paidOrderCount)}
          value={money(netMicros)}
          minHeight={72}
        />
      ))}
    </VarnelSettingGroup>
  )
}

function Payouts({ controller }: Props) {
  const text = useText(VarnelCreatorRevenuePageText)
  const payouts = controller.payouts.value
  const group = (children: ComponentChildren) => (
    <div>
      <VarnelSettingGroup title={text.payoutsTitle}>{children}</VarnelSettingGroup>
      <p class={styles.notice}>{text.readOnlyNotice}</p>
    </div>
  )
  if (controller.havePayoutsFailed.value) {
    const retry = { label: text.retry, onPress: () => void controller.load() }
    return group(<VarnelPageState title={text.payoutsFailed} action={retry} compact />)
  }
  if (!payouts) return null
  if (payouts.length === 0) return group(<VarnelPageState title={text.payoutsEmpty} compact />)
  return group(
    payouts.map(({ status, requestedAt, amountMicros, currency }, place) => (
      <VarnelSettingRow
        key={place}
        title={text.payoutStatus(status)}
        subtitle={requestedAt ? VarnelFormat.relativeTime(requestedAt) : undefined}
        value={text.moneyOf(amountMicros, currency || text.currencyUnknown)}
      />
    )),
  )
}

const PageSkeleton = () => (
  <VarnelSkeletonGroup>
    <div class={styles.skeleton}>
      {[83, 224, 140].map((height) => (
        <VarnelSkeleton key={height} height={height} radius="var(--radius-lg)" />
      ))}
    </div>
  </VarnelSkeletonGroup>
)

export default pageModule({ page: CreatorBenefitsPage, controller: () => new CreatorBenefitsController() })
