/** Pixels, or any length of a style sheet. */
export type Length = number | string

export const cssLength = (value: Length | undefined) => (typeof value === 'number' ? `${value}px` : value)
