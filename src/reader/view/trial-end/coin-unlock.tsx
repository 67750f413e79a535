import { coinSpendErrorMessage } from '../../../api/coins/reader-coins-api'
import { RechargeButton } from '../../../common/coins/recharge-button'
import { VarnelSendingText } from '../../../text/groups/app/sending-text'
import { VarnelCoinRechargePageText } from '../../../text/groups/wallet/coin-recharge-text'
import { VarnelSpendingPageText } from '../../../text/groups/wallet/spending-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { isShortOfCoins, type ReaderCoins } from '../../session/reader-coins'
import styles from './trial-end-overlay.module.css'

interface Props {
  readonly coins: ReaderCoins
}

/** What a closed chapter costs, and the purse it is paid from. */
export function ReaderCoinUnlock({ coins }: Props) {
  const text = useText(VarnelCoinRechargePageText)
  const { retry } = useText(VarnelSpendingPageText)
  const quote = coins.quote.value
  const failure = coins.failure.value
  const askAgain = coins.quoteFailure.value && !coins.isLoading.value && (
    <VarnelButton label={retry} variant="bordered" size="large" onPressed={() => void coins.loadQuote()} />
  )
  if (!quote) return askAgain || <VarnelSkeleton height={56} />
  return (
    <>
      {askAgain}
      <p class={styles.note}>{text.balance({ amount: quote.wallet.balance })}</p>
      {quote.wallet.spendingFrozen ? <p class={styles.note}>{text.frozen}</p> : <Offers coins={coins} />}
      {failure && (
        <p class={styles.note} role="alert">
          {coinSpendErrorMessage(failure, text.unlockFailed, isShortOfCoins(failure))}
        </p>
      )}
    </>
  )
}

function Offers({ coins }: Props) {
  const text = useText(VarnelCoinRechargePageText)
  const quote = coins.quote.value
  const { checking } = useText(VarnelSendingText)
  if (!quote) return null
  if (coins.isChecking.value && !coins.isUnlocking.value) return <p class={styles.note}>{checking}</p>
  const { pricing, wallet, isConfirmedAdult } = quote
  if (coins.isNothingForSale.value) {
    if (isConfirmedAdult) return <p class={styles.note}>{text.notForSale}</p>
    return (
      <>
        <p class={styles.note}>{text.adultUnlockHint}</p>
        <VarnelButton
          label={text.confirmAdultUnlock}
          size="large"
          loading={coins.isLoading.value}
          onPressed={() => void coins.confirmAdult()}
          data-key="reader-coin-confirm-adult"
        />
      </>
    )
  }
  const chapterPrice = pricing.chapterPriceCoins
  const workPrice = pricing.workUnlocked ? null : pricing.workUnlockPriceCoins
  const isTooMuch = (price: number | null) => price !== null && price > wallet.balance
  const isShort = isTooMuch(chapterPrice) || isTooMuch(workPrice) || isShortOfCoins(coins.failure.value)
  const canPayChapter = chapterPrice !== null && !isTooMuch(chapterPrice)
  return (
    <>
      {chapterPrice !== null && chapterPrice >= 0 && (
        <Offer coins={coins} price={chapterPrice} label={text.unlockChapter({ amount: chapterPrice })} />
      )}
      {workPrice !== null && workPrice >= 0 && (
        <Offer coins={coins} price={workPrice} label={text.unlockWork({ amount: workPrice })} isWholeWork />
      )}
      {isShort && !coins.failure.value && (
        <p class={styles.note}>{canPayChapter ? text.insufficientForWork : text.insufficient}</p>
      )}
      {isShort && <RechargeButton />}
    </>
  )
}

interface OfferProps extends Props {
  readonly price: number
  readonly label: string
  readonly isWholeWork?: boolean
}

function Offer({ coins, price, label, isWholeWork = false }: OfferProps) {
  const { cancel } = useText(VarnelCoinRechargePageText)
  const isWithinReach = (coins.quote.value?.wallet.balance ?? 0) >= price
  const canPay = isWithinReach && !coins.isLoading.value
  const buy = async () => {
    if (await VarnelSheet.confirm({ title: label, confirmLabel: label, cancelLabel: cancel })) {
      await coins.unlock(price, isWholeWork)
    }
  }
  return (
    <VarnelButton
      label={label}
      // What the coins don't suffice for has a price still, and one that can be read.
      variant={isWholeWork || !isWithinReach ? 'bordered' : 'filled'}
      size="large"
      loading={coins.isUnlocking.value}
      onPressed={canPay ? buy : undefined}
      data-key={isWholeWork ? 'reader-unlock-work' : 'reader-unlock-chapter'}
    />
  )
}
