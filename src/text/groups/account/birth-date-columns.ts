export type BirthDatePart = 'year' | 'month' | 'day'

const parts: Readonly<Record<string, BirthDatePart>> = { y: 'year', m: 'month', d: 'day' }

/** The columns of the birth-date picker in the order in which the language writes a date ("dmy"). */
export function birthDateColumns(dateOrder: string): readonly BirthDatePart[] {
  const letters = dateOrder.trim().toLowerCase()
  const isOrder = [...letters].sort().join('') === 'dmy'
  return [...(isOrder ? letters : 'ymd')].map((letter) => parts[letter]!)
}
