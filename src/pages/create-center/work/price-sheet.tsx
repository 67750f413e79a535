import { useSignal } from '@preact/signals'
import type { AuthorCoinPricing } from '../../../api/publishing/author-work'
import { type CoinPricing, coinPriceIn, coinPriceLabel, coinPricings } from '../../../common/authoring/coin-price'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { VarnelPublishFlowPageText } from '../../../text/groups/publish-flow/publish-flow-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetFooter } from '../../../ui/sheets/varnel-sheet-footer'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import styles from './price-sheet.module.css'

interface PriceQuestion {
  readonly title: string
  readonly message: string
  /** The work is complete, so that it can be sold as a whole. */
  readonly canBeWhole?: boolean
  readonly price?: AuthorCoinPricing | null
}

interface PriceFormProps extends PriceQuestion {
  readonly close: (price?: AuthorCoinPricing) => void
}

function PriceForm({ title, message, canBeWhole = false, price, close }: PriceFormProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const prices = useText(VarnelPublishFlowPageText)
  const isWhole = canBeWhole && price?.chapterPriceCoins === null && price.workUnlockPriceCoins !== null
  const mode = useSignal<CoinPricing>(isWhole ? 'whole' : 'chapter')
  const typed = useSignal(String((isWhole ? price.workUnlockPriceCoins : price?.chapterPriceCoins) ?? ''))
  const value = coinPriceIn(typed.value, mode.value)
  const choose = (chosen: CoinPricing) => {
    if (chosen !== mode.peek()) typed.value = ''
    mode.value = chosen
  }
  const save = () =>
    close({
      chapterPriceCoins: mode.value === 'chapter' ? value : null,
      workUnlockPriceCoins: mode.value === 'whole' ? value : null,
    })
  return (
    <div class={styles.form}>
      <VarnelSheetHeader title={title} />
      <p class={styles.message}>{message}</p>
      {canBeWhole && (
        <div class={styles.modes}>
          {coinPricings.map((it) => (
            <VarnelTag
              key={it}
              label={prices.coinPricingOption(it)}
              selected={it === mode.value}
              onTap={() => choose(it)}
              data-key={`coin-price-${it}`}
            />
          ))}
        </div>
      )}
      <VarnelInput
        text={typed}
        hint={coinPriceLabel(prices, mode.value)}
        digitsOnly
        textInputAction="done"
        data-key="coin-price-input"
      />
      <p class={styles.note} role="status">
        {typed.value.trim() !== '' && value === null && text.coinPricingInvalid}
      </p>
      <VarnelSheetFooter
        isBusy={false}
        other={{ label: text.cancel, onPress: () => close() }}
        main={{
          label: text.coinPricingSave,
          onPress: value === null ? undefined : save,
          'data-key': 'coin-price-save',
        }}
      />
    </div>
  )
}

/** Nothing when the author sets none. */
export const askPrice = (question: PriceQuestion): Promise<AuthorCoinPricing | undefined> =>
  VarnelSheet.show<AuthorCoinPricing>(({ close }) => <PriceForm {...question} close={close} />, {
    padding: '32px 20px 20px',
  })

/** A work that goes on again needs one. */
export async function askChapterPrice(): Promise<number | null> {
  const text = textNow(VarnelCreatorWorkDetailPageText)
  const price = await askPrice({ title: text.coinPriceResumeTitle, message: text.coinPriceResumeMessage })
  return price?.chapterPriceCoins ?? null
}
