/** Prices travel in millionths of the currency's unit. */
export const moneyAmount = (micros: number): string => (micros / 1_000_000).toFixed(2)
