import type { CoinTipResult } from '../../api/coins/coins'
import { readerCoinsApi } from '../../api/coins/reader-coins-api'
import { find, service } from '../../core/registry'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { KeptRequests } from '../sending/kept-requests'

interface Tip {
  readonly workId: string
  readonly amountCoins: number
  readonly message: string
}

/** One tip at a time for each work. */
export const coinTips = service(
  'CoinTips',
  () =>
    new KeptRequests<Tip, CoinTipResult>(
      'tips',
      (tip, idempotencyKey) => find(readerCoinsApi).tip({ ...tip, idempotencyKey }),
      (sent) => {
        const text = textNow(VarnelCoinRechargePageText)
        if (sent.end !== 'done') return
        VarnelToast.show(text.tipSent({ amount: sent.answer.amountCoins, balance: sent.answer.coinsBalance }))
      },
    ),
)
