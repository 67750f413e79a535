import { computed, signal } from '@preact/signals'
import { type CoinCatalog, type CoinPackage, coinChannels, type ReaderCreditWallet } from '../../api/coins/coins'
import { readerCoinsApi, readerCreditApi } from '../../api/coins/reader-coins-api'
import { ageBandFlow } from '../../common/age-band/age-band-flow'
import { coinPurchaseService, type OpenOrder } from '../../common/coins/coin-purchase-service'
import { walletRevision } from '../../common/coins/wallet-revision'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { coinStore } from '../../platform/coin-store'
import { carriedAddress } from '../../platform/http-address'
import { openTabForLater, showInTab } from '../../platform/tab-for-later'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'

/** Where the reader paid last. */
const paymentRegion: AccountRecord<string> = {
  key: 'coins.region',
  fromJson: (json) => (typeof json === 'string' ? json : ''),
}

export interface CoinOffer {
  readonly item: CoinPackage
  /** As a phone's store writes it; null where the price is the package's own. */
  readonly price: string | null
}

interface Offers {
  readonly catalog: CoinCatalog
  readonly offers: readonly CoinOffer[]
}

const isCode = (failure: unknown, code: string) => failure instanceof BackendApiError && failure.code === code

/** Sells coins, at the prices of where the reader pays. */
export class CoinRechargeController extends PageController {
  private readonly storage = find(localStorageService)
  private readonly api = find(readerCoinsApi)
  readonly purchases = find(coinPurchaseService)
  readonly region = signal(this.storage.readRecord(paymentRegion))
  /** An answer for another region says nothing of this one's prices. */
  private readonly offerLoads = this.latest(() => this.region.value)
  private readonly walletLoads = this.latest()
  private readonly shop = signal<Offers | null>(null)
  readonly wallet = signal<ReaderCreditWallet | null>(null)
  readonly isAdult = signal<boolean | null>(null)
  readonly isConfirmingAge = signal(false)

  constructor() {
    super()
    this.watch(
      () => walletRevision.value,
      () => void this.loadWallet(),
    )
    this.watch(
      () => isCode(this.purchases.failure.value, 'coin_payment_adult_required'),
      (isAsked) => void (isAsked && this.confirmAge()),
    )
    this.purchases.look()
    void this.load()
  }

  readonly usesRegion = coinStore === null
  readonly isLoading = computed(() => !this.shop.value && this.offerLoads.busy.value)
  readonly walletFailed = computed(
    () => !this.wallet.value && !this.walletLoads.busy.value && this.walletLoads.failure.value !== null,
  )
  readonly needsRegion = computed(() => isCode(this.offerLoads.failure.value, 'coin_payment_region_required'))
  readonly failure = computed(() =>
    this.offerLoads.busy.value || this.shop.value ? null : this.offerLoads.failure.value,
  )
  readonly offers = computed(() => this.shop.value?.offers ?? [])

  /** The server sells here at all, and to this reader. */
  readonly isOpen = computed(() => this.shop.value?.catalog.enabled === true && !this.purchases.isCheckoutMissing.value)
  readonly needsAge = computed(() => this.shop.value?.catalog.enabled === false && this.isAdult.value === false)

  load = async (): Promise<void> => {
    await Promise.all([this.loadOffers(), this.loadWallet()])
  }

  selectRegion = (region: string): void => {
    if (region === this.region.peek()) return
    this.storage.writeRecord(paymentRegion, region)
    this.region.value = region
    this.shop.value = null
    void this.loadOffers()
  }

  /** Called from the tap itself: only then does the browser open a tab for the payment. */
  buy = async ({ item }: CoinOffer): Promise<void> => {
    if (!this.purchases.canBuy.peek()) return
    if (!this.isOpen.peek()) return VarnelToast.show(textNow(VarnelCoinRechargePageText).placeholder)
    const tab = this.usesRegion ? openTabForLater(textNow(VarnelCoinRechargePageText).purchasing) : null
    const order = await this.purchases.buy({ ...item, region: this.region.peek() })
    if (order?.checkoutUrl) tab?.show(carriedAddress(order.checkoutUrl))
    else tab?.close()
  }

  /** For an order whose payment page was left, or never came up. */
  pay = ({ checkoutUrl }: OpenOrder): void => {
    if (checkoutUrl) showInTab(carriedAddress(checkoutUrl))
  }

  confirmAge = async (): Promise<void> => {
    if (this.isConfirmingAge.peek()) return
    this.isConfirmingAge.value = true
    const isAdult = await find(ageBandFlow).confirmAdultForCoins()
    this.isConfirmingAge.value = false
    if (isAdult && !this.isClosed) await this.loadOffers()
  }

  private loadWallet = (): Promise<void> =>
    this.walletLoads.run(find(readerCreditApi).wallet().ask, (wallet) => {
      this.wallet.value = wallet
    })

  private loadOffers = (): Promise<void> =>
    this.offerLoads.run(this.readOffers, ({ isAdult, ...offers }) => {
      this.shop.value = offers
      this.isAdult.value = isAdult
    })

  private readOffers = async () => {
    const { channel } = this.purchases
    const catalog = await this.api.packages(channel, this.region.peek()).ask()
    const { store, checkout } = coinChannels[channel]
    const isSoldHere =
      catalog.clientChannel === channel && catalog.storeChannel === store && catalog.checkoutMode === checkout
    const packages = isSoldHere
      ? catalog.packages.filter(({ packageKey, coins }) => packageKey !== '' && coins > 0)
      : []
    const prices = await coinStore?.prices(packages.map(({ storeProductId }) => storeProductId))
    const offers = packages
      .map((item): CoinOffer => ({ item, price: prices?.get(item.storeProductId) ?? null }))
      .filter(({ item, price }) => (prices ? price : item.displayPrice))
    // Why the shop is closed to this reader; asked without a word to them.
    const isAdult = catalog.enabled ? null : await find(ageBandFlow).confirmAdultForCoins({ prompt: false })
    return { catalog, offers, isAdult }
  }
}
