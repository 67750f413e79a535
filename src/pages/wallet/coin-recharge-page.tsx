import type { OpenOrder } from '../../common/coins/coin-purchase-service'
import { ProfileOptionCatalog } from '../../common/regions/profile-option-catalog'
import { ProfileSearchPickerSheet } from '../../common/regions/profile-search-picker-sheet'
import { type PageProps, pageModule } from '../../navigation/route'
import { BackendApiError } from '../../net/backend-api-error'
import { CoinStoreFailure } from '../../platform/coin-store'
import type { Failure } from '../../platform/failure'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { VarnelSpendingPageText } from '../../text/groups/wallet/spending-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { CoinRechargeController } from './coin-recharge-controller'
import styles from './coin-recharge-page.module.css'

type Props = PageProps<CoinRechargeController>

function CoinRechargePage({ controller }: Props) {
  const text = useText(VarnelCoinRechargePageText)
  const { retry, walletFailed } = useText(VarnelSpendingPageText)
  const wallet = controller.wallet.value
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={16}>
      {wallet && <p class={styles.balance}>{text.balance({ amount: wallet.balance })}</p>}
      {wallet?.spendingFrozen && <p class={styles.frozen}>{text.frozen}</p>}
      {controller.walletFailed.value && (
        <VarnelPageState
          title={walletFailed}
          action={{ label: retry, onPress: () => void controller.load() }}
          compact
        />
      )}
      {controller.purchases.open.value.map((order) => (
        <OpenOrderCard key={order.orderId} controller={controller} order={order} />
      ))}
      {controller.usesRegion && <RegionRow controller={controller} />}
      <Offers controller={controller} />
      <PurchaseNote controller={controller} />
    </VarnelPage>
  )
}

interface OpenOrderCardProps extends Props {
  readonly order: OpenOrder
}

/** What is paid for at the moment, and the way back to where. */
function OpenOrderCard({ controller, order }: OpenOrderCardProps) {
  const text = useText(VarnelCoinRechargePageText)
  const { credits } = useText(VarnelSpendingPageText)
  return (
    <section class={styles.order} role="status" data-key="coin-open-order">
      <p class={styles.what}>{credits({ amount: order.coins })}</p>
      <p>{order.isHeld ? text.held : text.pending}</p>
      {!order.isHeld && order.checkoutUrl && (
        <VarnelButton label={text.toCheckout} onPressed={() => controller.pay(order)} data-key="coin-open-checkout" />
      )}
    </section>
  )
}

function RegionRow({ controller }: Props) {
  const text = useText(VarnelCoinRechargePageText)
  const region = controller.region.value
  const pick = async () => {
    const chosen = await ProfileSearchPickerSheet.show(region)
    if (chosen) controller.selectRegion(chosen)
  }
  return (
    <VarnelSettingGroup>
      <VarnelSettingRow
        title={text.region}
        value={region ? ProfileOptionCatalog.regionLabel(region) : text.regionUnset}
        enabled={controller.purchases.orderingKey.value === null}
        onTap={() => void pick()}
        data-key="coin-region"
      />
    </VarnelSettingGroup>
  )
}

function Offers({ controller }: Props) {
  const text = useText(VarnelCoinRechargePageText)
  const { retry } = useText(VarnelSpendingPageText)
  const failure = controller.failure.value
  const offers = controller.offers.value
  if (controller.isLoading.value) return <OffersSkeleton />
  if (controller.needsRegion.value) return <p class={styles.note}>{text.regionRequired}</p>
  if (failure) {
    const isUnsupported = failure instanceof BackendApiError && failure.code === 'coin_payment_region_unsupported'
    const again = { label: retry, onPress: () => void controller.load() }
    return (
      <VarnelPageState
        title={isUnsupported ? text.regionUnsupported : text.catalogFailed}
        action={isUnsupported ? undefined : again}
        compact
      />
    )
  }
  if (offers.length === 0) return <VarnelPageState title={text.unavailable} compact />
  return (
    <>
      <VarnelSettingGroup>
        {offers.map((offer) => (
          <OfferRow key={offer.item.packageKey} controller={controller} offer={offer} />
        ))}
      </VarnelSettingGroup>
      <Condition controller={controller} />
    </>
  )
}

function OfferRow({ controller, offer }: Props & { readonly offer: (typeof controller.offers.value)[number] }) {
  const { credits, moneyOf } = useText(VarnelSpendingPageText)
  const { purchases, needsAge } = controller
  const { packageKey, coins, displayPrice } = offer.item
  return (
    <VarnelSettingRow
      title={credits({ amount: coins })}
      trailing={
        <VarnelButton
          label={offer.price ?? (displayPrice ? moneyOf(displayPrice.micros, displayPrice.currency) : '')}
          variant="bordered"
          loading={purchases.orderingKey.value === packageKey}
          onPressed={purchases.canBuy.value && !needsAge.value ? () => void controller.buy(offer) : undefined}
          data-key={`coin-offer-${packageKey}`}
        />
      }
    />
  )
}

/** Who takes the money, or what is in the way. */
function Condition({ controller }: Props) {
  const text = useText(VarnelCoinRechargePageText)
  const notices = { ios: text.appleNotice, play: text.playNotice, website: text.hostedNotice, web: text.hostedNotice }
  if (!controller.needsAge.value) {
    return (
      <p class={styles.note}>
        {controller.isOpen.value ? notices[controller.purchases.channel] : text.placeholderNotice}
      </p>
    )
  }
  return (
    <div class={styles.age}>
      <p>{text.rechargeAdultHint}</p>
      <VarnelButton
        label={text.confirmAge}
        variant="bordered"
        loading={controller.isConfirmingAge.value}
        onPressed={() => void controller.confirmAge()}
        data-key="coin-recharge-confirm-age"
      />
    </div>
  )
}

function PurchaseNote({ controller }: Props) {
  const text = useText(VarnelCoinRechargePageText)
  const { checking } = useText(VarnelSendingText)
  const { isChecking, failure } = controller.purchases
  if (isChecking.value) {
    return (
      <p class={styles.note} role="status">
        {checking}
      </p>
    )
  }
  const words = failure.value && explain(failure.value, text)
  return (
    words && (
      <p class={styles.error} role="alert">
        {words}
      </p>
    )
  )
}

/** Null where there is nothing to say: the reader knows that they cancelled. */
function explain(failure: Failure, text: VarnelCoinRechargePageText): string | null {
  if (failure instanceof CoinStoreFailure) {
    if (failure.reason === 'cancelled') return null
    return failure.reason === 'missing_proof' ? text.proofUnavailable : text.purchaseFailed
  }
  if (!(failure instanceof BackendApiError)) return text.purchaseFailed
  switch (failure.code) {
    case 'coin_payment_region_required':
      return text.regionRequired
    case 'coin_payment_region_unsupported':
      return text.regionUnsupported
    case 'coin_payment_adult_required':
      return text.adultRequired
    case 'coin_commerce_unavailable':
    case 'coin_payment_sandbox_account_required':
    case 'payment_channel_not_allowed':
      return text.commerceUnavailable
    case 'coin_payment_unavailable':
      return text.purchaseFailed
    default:
      return text.verificationFailed
  }
}

const OffersSkeleton = () => (
  <VarnelSkeletonGroup>
    <div class={styles.skeleton}>
      {[0, 1, 2, 3, 4].map((row) => (
        <VarnelSkeleton key={row} height={56} radius="var(--radius-lg)" />
      ))}
    </div>
  </VarnelSkeletonGroup>
)

export default pageModule({ page: CoinRechargePage, controller: () => new CoinRechargeController() })
