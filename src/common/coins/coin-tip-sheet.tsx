import type { CoinWorkPricing } from '../../api/coins/coins'
import { coinSpendErrorMessage } from '../../api/coins/reader-coins-api'
import { VarnelFormat } from '../../text/format'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { VarnelSpendingPageText } from '../../text/groups/wallet/spending-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { CoinTipController, maxTipMessageLength } from './coin-tip-controller'
import styles from './coin-tip-sheet.module.css'
import { RechargeButton } from './recharge-button'
import type { TipWork } from './tippable-works'

/** From where the reader gives the tip, which the sheet says. */
export type TipSource =
  | { readonly kind: 'work' }
  | { readonly kind: 'collection'; readonly name: string }
  | { readonly kind: 'chapterEnd'; readonly name: string | null }

/** Lets the reader give coins to the author of one of some works, of which there has to be one. */
export function openCoinTip(works: readonly TipWork[], source: TipSource): Promise<void> {
  const controller = new CoinTipController(works)
  return VarnelSheet.show(({ close }) => <CoinTipSheet controller={controller} source={source} close={close} />, {
    controller,
    locked: controller.isSending,
    closeWhen: controller.isOver,
    padding: '32px 20px 20px',
  })
}

interface Props {
  readonly controller: CoinTipController
}

interface CoinTipSheetProps extends Props {
  readonly source: TipSource
  readonly close: () => void
}

function CoinTipSheet({ controller, source, close }: CoinTipSheetProps) {
  const text = useText(VarnelCoinRechargePageText)
  const { works, selected, isSending } = controller
  const { title, author } = selected.value
  return (
    <>
      <VarnelSheetHeader title={text.tip} />
      <div class={styles.body}>
        {works.length > 1 && (
          <div class={styles.choices}>
            {works.map((work) => (
              <VarnelTag
                key={work.workId}
                label={work.title}
                selected={work === selected.value}
                onTap={() => {
                  if (!isSending.peek()) selected.value = work
                }}
              />
            ))}
          </div>
        )}
        <dl class={styles.facts}>
          <Fact label={text.tipTarget} value={text.tipTargetValue(title, author)} />
          <Fact label={text.tipSource} value={nameOf(source, text)} />
        </dl>
        <Content controller={controller} close={close} />
      </div>
    </>
  )
}

function nameOf(source: TipSource, text: VarnelCoinRechargePageText): string {
  if (source.kind === 'work') return text.tipFromWork
  return source.kind === 'collection' ? text.tipFromCollection(source.name) : text.tipFromChapter(source.name)
}

const Fact = ({ label, value }: { readonly label: string; readonly value: string }) => (
  <div>
    <dt>{label}</dt>
    <dd class={styles.fact}>{value}</dd>
  </div>
)

/** About what the form takes, so that the sheet doesn't leap when it comes. */
const formHeight = 356

function Content({ controller, close }: Props & Pick<CoinTipSheetProps, 'close'>) {
  const text = useText(VarnelCoinRechargePageText)
  const { retry } = useText(VarnelSpendingPageText)
  const quote = controller.quote.value
  const tippable = quote?.wallet.tippableCoins ?? null
  if (controller.isLoading.value && !quote) return <VarnelSkeleton height={formHeight} />
  if (!quote || tippable === null) {
    const again = { label: retry, onPress: () => void controller.load() }
    return <VarnelPageState title={text.tipFailed} action={again} compact />
  }
  if (!quote.pricing.tipAvailable) return <p class={styles.note}>{text.tipUnavailable}</p>
  return (
    <>
      <div>
        <p class={styles.available}>{text.tipAvailable({ amount: tippable })}</p>
        <p class={styles.note}>{text.tipHint}</p>
      </div>
      {controller.isFrozen.value ? (
        <p class={styles.note}>{text.tipFrozen}</p>
      ) : (
        <Form controller={controller} pricing={quote.pricing} close={close} />
      )}
    </>
  )
}

interface FormProps extends Props, Pick<CoinTipSheetProps, 'close'> {
  readonly pricing: CoinWorkPricing
}

function Form({ controller, pricing, close }: FormProps) {
  const text = useText(VarnelCoinRechargePageText)
  const { checking } = useText(VarnelSendingText)
  const { amountText, message } = controller
  const [amount, isAllowed, isShort] = [controller.amount.value, controller.isAllowed.value, controller.isShort.value]
  const [isSending, failure] = [controller.isSending.value, controller.failure.value]
  if (controller.isChecking.value) {
    return (
      <p class={styles.note} role="status">
        {checking}
      </p>
    )
  }
  const send = async () => {
    const sent = await controller.send()
    if (!sent) return
    close()
    VarnelToast.show(text.tipSent({ amount: sent.amountCoins, balance: sent.coinsBalance }))
  }
  return (
    <>
      <div class={styles.choices}>
        {pricing.tipPresets.map((preset) => (
          <VarnelTag
            key={preset}
            label={preset < 1000 ? String(preset) : VarnelFormat.count(preset)}
            selected={preset === amount}
            onTap={() => {
              if (!isSending) amountText.value = String(preset)
            }}
            data-key={`coin-tip-${preset}`}
          />
        ))}
      </div>
      <VarnelInput text={amountText} label={text.tipAmount} hint={text.tipCustom} digitsOnly enabled={!isSending} />
      {amountText.value !== '' && !isAllowed && (
        <p class={styles.note}>{text.tipBounds(pricing.tipMin, pricing.tipMax)}</p>
      )}
      {isShort && (
        <>
          <p class={styles.note}>{text.tipInsufficient}</p>
          <RechargeButton />
        </>
      )}
      <VarnelInput
        text={message}
        label={text.tipMessage}
        hint={text.tipMessageHint}
        maxLength={maxTipMessageLength}
        minLines={2}
        maxLines={3}
        enabled={!isSending}
      />
      <p class={styles.note}>{text.tipShare}</p>
      {failure && !isShort && (
        <p class={styles.failure} role="alert">
          {coinSpendErrorMessage(failure, text.tipFailed)}
        </p>
      )}
      <VarnelButton
        label={isAllowed ? text.tipConfirm({ amount }) : text.tip}
        size="large"
        loading={isSending}
        onPressed={controller.canSend.value || isSending ? () => void send() : undefined}
        data-key="coin-tip-send"
      />
    </>
  )
}
