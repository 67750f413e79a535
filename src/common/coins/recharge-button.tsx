import { navigator } from '../../navigation/navigator'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { noteWalletChange } from './wallet-revision'

/** Coins may have come that no order has told of yet. */
export async function buyCoins(): Promise<void> {
  await navigator.push('/profile/spending/recharge')
  noteWalletChange()
}

/** For a reader who has too few coins for what they want. */
export const RechargeButton = () => (
  <VarnelButton
    label={useText(VarnelCoinRechargePageText).goRecharge}
    variant="bordered"
    size="large"
    onPressed={() => void buyCoins()}
    data-key="go-recharge"
  />
)
