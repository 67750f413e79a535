import { computed, signal } from '@preact/signals'
import { ReaderCreditTransaction, type ReaderCreditWallet, ReaderPaymentOrder } from '../../api/coins/coins'
import { readerCreditApi } from '../../api/coins/reader-coins-api'
import { coinPurchaseService } from '../../common/coins/coin-purchase-service'
import { buyCoins } from '../../common/coins/recharge-button'
import { walletRevision } from '../../common/coins/wallet-revision'
import { ListBody } from '../../common/lists/list-body'
import { onePage, PagedList } from '../../common/lists/paged-list'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { VarnelSpendingPageText } from '../../text/groups/wallet/spending-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import styles from './spending-page.module.css'

const tabs = ['transactions', 'orders'] as const

/** How many coins there are, where they came from and where they went. */
class SpendingController extends PageController {
  private readonly api = find(readerCreditApi)
  private readonly walletLoads = this.latest()
  readonly tab = signal<(typeof tabs)[number]>('transactions')
  readonly wallet = signal<ReaderCreditWallet | null>(null)
  readonly transactions = new PagedList(
    this.latest(),
    () => onePage(this.api.transactions()),
    (transaction: ReaderCreditTransaction) => transaction.transactionId,
  )
  readonly orders = new PagedList(
    this.latest(),
    () => onePage(this.api.paymentOrders()),
    (order: ReaderPaymentOrder) => order.orderId,
  )

  constructor() {
    super()
    void this.loadWallet()
    this.watch(
      () => [walletRevision.value, ...find(coinPurchaseService).open.value.map(({ orderId }) => orderId)].join(' '),
      () => void this.refresh(),
    )
  }

  readonly walletFailed = computed(
    () => !this.wallet.value && !this.walletLoads.busy.value && this.walletLoads.failure.value !== null,
  )

  loadWallet = (): Promise<void> =>
    this.walletLoads.show(this.api.wallet(), (wallet) => {
      this.wallet.value = wallet
    })

  /** False when some of it couldn't be had. */
  refresh = async (): Promise<boolean> => {
    const isWalletThere = async () => {
      await this.walletLoads.run(this.api.wallet().ask, (wallet) => {
        this.wallet.value = wallet
      })
      return this.walletLoads.failure.peek() === null
    }
    const ends = await Promise.all([isWalletThere(), this.transactions.refresh(), this.orders.refresh()])
    return ends.every(Boolean)
  }
}

type Props = PageProps<SpendingController>

function SpendingPage({ controller }: Props) {
  const text = useText(VarnelSpendingPageText)
  const tab = controller.tab.value
  const refresh = async () => {
    if (!(await controller.refresh())) VarnelToast.show(text.refreshFailed)
  }
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={16} onRefresh={refresh}>
      <WalletCard controller={controller} />
      <VarnelTabs
        look="section"
        items={tabs.map(text.tab)}
        index={tabs.indexOf(tab)}
        onChanged={(index) => {
          controller.tab.value = tabs[index]!
        }}
        data-key="spending-tabs"
      />
      <div key={tab}>
        {tab === 'transactions' ? <Transactions controller={controller} /> : <Orders controller={controller} />}
      </div>
    </VarnelPage>
  )
}

function WalletCard({ controller }: Props) {
  const text = useText(VarnelSpendingPageText)
  const recharge = useText(VarnelCoinRechargePageText)
  const wallet = controller.wallet.value
  if (controller.walletFailed.value) {
    const retry = { label: text.retry, onPress: () => void controller.loadWallet() }
    return <VarnelPageState title={text.walletFailed} action={retry} compact />
  }
  if (!wallet) {
    return (
      <VarnelSkeletonGroup>
        <VarnelSkeleton height={176} radius="var(--radius-lg)" />
      </VarnelSkeletonGroup>
    )
  }
  return (
    <section class={styles.wallet}>
      <p class={styles.quiet}>{text.balanceLabel}</p>
      <p class={styles.balance}>{VarnelFormat.count(wallet.balance)}</p>
      <p class={styles.quiet}>{text.breakdown(wallet)}</p>
      {wallet.spendingFrozen && <p class={styles.debt}>{recharge.frozen}</p>}
      {wallet.debtCoins > 0 && <p class={styles.debt}>{recharge.debt({ amount: wallet.debtCoins })}</p>}
      <VarnelButton label={recharge.title} onPressed={() => void buyCoins()} data-key="spending-recharge" />
    </section>
  )
}

const someTransaction = ReaderCreditTransaction({ transaction_type: 'spend', title: 'xxxxxxx', amount_credits: 10 })

function Transactions({ controller }: Props) {
  const text = useText(VarnelSpendingPageText)
  return (
    <ListBody
      list={controller.transactions}
      text={text}
      sample={someTransaction}
      pulledAbove
      empty={{ title: text.empty('transactions'), compact: true }}
      row={({ transactionId, transactionType: type, sourceType, title, amountCredits, createdAt }) => (
        <RecordRow
          key={transactionId}
          title={text.transactionTitle({ type, sourceType, title })}
          amount={text.credits({ amount: amountCredits > 0 ? `+${amountCredits}` : amountCredits })}
          time={createdAt}
        />
      )}
    />
  )
}

const someOrder = ReaderPaymentOrder({ status: 'paid', price_micros: 6_000_000, currency: 'XXX' })

function Orders({ controller }: Props) {
  const text = useText(VarnelSpendingPageText)
  return (
    <ListBody
      list={controller.orders}
      text={text}
      sample={someOrder}
      pulledAbove
      empty={{ title: text.empty('orders'), compact: true }}
      row={({ orderId, status, priceMicros, currency, createdAt }) => (
        <RecordRow
          key={orderId}
          title={text.orderStatus(status)}
          amount={text.moneyOf(priceMicros, currency)}
          time={createdAt}
        />
      )}
    />
  )
}

interface RecordRowProps {
  readonly title: string
  readonly amount: string
  readonly time: Date | null
}

const RecordRow = ({ title, amount, time }: RecordRowProps) => (
  <div class={styles.record}>
    <p class={styles.title}>{title}</p>
    <p class={styles.amount}>{amount}</p>
    {time && <p class={styles.quiet}>{VarnelFormat.relativeTime(time)}</p>}
  </div>
)

export default pageModule({ page: SpendingPage, controller: () => new SpendingController() })
