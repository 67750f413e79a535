import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { useText } from '../../text/use-text'
import { VarnelButton, type VarnelButtonProps } from '../../ui/controls/varnel-button'
import { openCoinTip, type TipSource } from './coin-tip-sheet'
import type { TippableWorks } from './tippable-works'

interface CoinTipButtonProps extends Pick<VarnelButtonProps, 'size' | 'surface' | 'data-key'> {
  readonly tips: TippableWorks
  readonly source: TipSource
}

/** The way to a tip; nothing where none can be given. */
export function CoinTipButton({ tips, source, ...look }: CoinTipButtonProps) {
  const text = useText(VarnelCoinRechargePageText)
  const works = tips.works.value
  if (works.length === 0) return null
  return <VarnelButton {...look} label={text.tip} variant="plain" onPressed={() => void openCoinTip(works, source)} />
}
