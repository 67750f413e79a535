import { navigator } from '../../navigation/navigator'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'

/** For a reader who has too few coins for what they want. */
export const RechargeButton = () => (
  <VarnelButton
    label={useText(VarnelCoinRechargePageText).goRecharge}
    variant="bordered"
    size="large"
    onPressed={() => void navigator.push('/profile/spending/recharge')}
    data-key="go-recharge"
  />
)
