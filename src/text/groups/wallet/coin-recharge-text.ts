import { at, counted, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Buying coins, and spending them on chapters and tips. */
export class VarnelCoinRechargePageText extends texts('pages.coinRecharge', {
  title: plain,
  back: plain,
  cancel: plain,
  balance: format('amount'),
  debt: format('amount'),
  unavailable: plain,
  catalogFailed: plain,
  commerceUnavailable: plain,
  region: plain,
  regionUnset: plain,
  regionRequired: plain,
  regionUnsupported: plain,
  rechargeAdultHint: plain,
  confirmAge: plain,
  adultRequired: plain,
  appleNotice: plain,
  playNotice: plain,
  hostedNotice: plain,
  placeholderNotice: plain,
  placeholder: plain,
  purchasing: plain,
  pending: plain,
  /** Somebody looks at a payment before its coins come. */
  held: plain,
  toCheckout: plain,
  success: plain,
  purchaseFailed: plain,
  verificationFailed: plain,
  proofUnavailable: plain,
  priceChanged: plain,
  frozen: plain,
  insufficient: plain,
  insufficientForWork: plain,
  goRecharge: plain,
  locked: plain,
  notForSale: plain,
  unlockChapter: counted('amount'),
  unlockWork: counted('amount'),
  unlockSuccess: plain,
  unlockFailed: plain,
  adultUnlockHint: plain,
  confirmAdultUnlock: plain,
  tip: plain,
  tipTarget: plain,
  targetWithAuthor: at('tipTargetValue', format('title', 'author')),
  targetWithoutAuthor: at('tipTargetWork', format('title')),
  tipSource: plain,
  tipFromWork: plain,
  fromCollection: at('tipFromCollection', format('name')),
  fromChapter: at('tipFromChapter', format('name')),
  fromChapterEnd: at('tipFromChapterEnd'),
  tipAmount: plain,
  tipCustom: plain,
  tipAtLeast: counted('min'),
  tipRange: counted('max', 'min'),
  tipAvailable: format('amount'),
  tipHint: plain,
  tipMessage: plain,
  tipMessageHint: plain,
  tipShare: plain,
  tipConfirm: counted('amount'),
  tipSent: counted('amount', 'balance'),
  tipFailed: plain,
  tipInsufficient: plain,
  tipFrozen: plain,
  tipUnavailable: plain,
}) {
  tipTargetValue(title: string, author: string): string {
    return author ? this.targetWithAuthor({ title, author }) : this.targetWithoutAuthor({ title })
  }

  tipFromCollection(name: string | null): string {
    return this.fromCollection({ name: name ?? '' })
  }

  tipFromChapter(name: string | null): string {
    return name ? this.fromChapter({ name }) : this.fromChapterEnd
  }

  /** The bounds of a tip; one coin is the least whatever the work says. */
  tipBounds(min: number | null, max: number | null): string {
    const least = Math.max(min ?? 1, 1)
    return max === null ? this.tipAtLeast({ min: least }) : this.tipRange({ min: least, max })
  }
}
