import { readerCoinsApi } from '../../api/coins/reader-coins-api'
import { readerChapterApi } from '../../api/reader/reader-chapter-api'
import { find, service } from '../../core/registry'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { textNow } from '../../text/use-text'
import { hasFields, KeptRequests } from '../sending/kept-requests'
import { tellSpending } from './tell-spending'
import { noteWalletChange } from './wallet-revision'

interface Unlock {
  readonly workId: string
  /** Left out for the whole work. */
  readonly chapterId?: string
  readonly expectedPriceCoins: number
}

/** One purchase at a time for each work. */
export const coinUnlocks = service(
  'CoinUnlocks',
  () =>
    new KeptRequests<Unlock, void>('unlocks', {
      isKnown: hasFields<Unlock>({ workId: 'string', expectedPriceCoins: 'number' }),
      send: async (unlock, idempotencyKey) => {
        await find(readerCoinsApi).unlock({ ...unlock, idempotencyKey })
        // Also for who has left meanwhile: what the device has still says that the chapter is closed.
        find(readerChapterApi).forgetWork(unlock.workId)
        noteWalletChange()
      },
      onSettled: (sent) => {
        const { unlockFailed, unlockSuccess } = textNow(VarnelCoinRechargePageText)
        tellSpending(sent, () => unlockSuccess, unlockFailed)
      },
    }),
)
