type Value = string | number | boolean

/** What one property of an event may hold. Whatever else is offered under its name is left out. */
export interface BehaviorProperty {
  readonly normalize: (value: unknown) => Value | null
  /** Without it the event says nothing. */
  readonly isRequired: boolean
}

const property = (normalize: BehaviorProperty['normalize']): BehaviorProperty => ({ normalize, isRequired: false })

const matching = (pattern: RegExp) =>
  property((value) => (typeof value === 'string' && pattern.test(value) ? value : null))

export const required = ({ normalize }: BehaviorProperty): BehaviorProperty => ({ normalize, isRequired: true })

export const identifierPattern = /^[A-Za-z0-9_.:/-]{1,64}$/
export const identifier = matching(identifierPattern)

export const color = matching(/^[A-Za-z0-9_#-]{1,16}$/)

export const flag = property((value) => (typeof value === 'boolean' ? value : null))

/** Cut by characters, never through the middle of one. */
export const text = (longest: number) =>
  property((value) => (typeof value === 'string' && [...value.trim()].slice(0, longest).join('')) || null)

export const oneOf = (...words: readonly string[]) => property((value) => words.find((word) => word === value) ?? null)

export const integer = (least: number, most: number) =>
  property((value) =>
    Number.isInteger(value) && Number(value) >= least && Number(value) <= most ? Number(value) : null,
  )
