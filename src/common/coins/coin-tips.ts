import type { CoinTipResult } from '../../api/coins/coins'
import { readerCoinsApi } from '../../api/coins/reader-coins-api'
import { find, service } from '../../core/registry'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { textNow } from '../../text/use-text'
import { hasFields, KeptRequests } from '../sending/kept-requests'
import { tellSpending } from './tell-spending'
import { noteWalletChange } from './wallet-revision'

interface Tip {
  readonly workId: string
  readonly amountCoins: number
  readonly message: string
}

/** One tip at a time for each work. */
export const coinTips = service(
  'CoinTips',
  () =>
    new KeptRequests<Tip, CoinTipResult>('tips', {
      isKnown: hasFields<Tip>({ workId: 'string', amountCoins: 'number', message: 'string' }),
      send: async (tip, idempotencyKey) => {
        const result = await find(readerCoinsApi).tip({ ...tip, idempotencyKey })
        noteWalletChange()
        return result
      },
      onSettled: (sent) => {
        const { tipFailed, tipSent } = textNow(VarnelCoinRechargePageText)
        tellSpending(sent, (tip) => tipSent({ amount: tip.amountCoins, balance: tip.coinsBalance }), tipFailed)
      },
    }),
)
