import type { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'

/** What readers may be asked for, in coins. */
const limits = { chapter: [5, 99], whole: [49, 999] } as const

export type CoinPricing = keyof typeof limits
export const coinPricings: readonly CoinPricing[] = ['chapter', 'whole']

/** Null for anything but a whole number within the limits. */
export function coinPriceIn(typed: string, pricing: CoinPricing): number | null {
  const price = /^\d+$/.test(typed.trim()) ? Number(typed) : Number.NaN
  const [lowest, highest] = limits[pricing]
  return price >= lowest && price <= highest ? price : null
}

/** What the price is for, and its limits. */
export const coinPriceLabel = (
  { chapterCoinPrice, wholeCoinPrice }: VarnelPublishFlowPageText,
  pricing: CoinPricing,
): string => `${pricing === 'chapter' ? chapterCoinPrice : wholeCoinPrice} · ${limits[pricing].join('–')}`
