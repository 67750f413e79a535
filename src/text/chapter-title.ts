const ordinalPrefix = /^第\s*([0-9〇零一二三四五六七八九十百千两]+)\s*[章回节卷篇]\s*[·、:：\-—]?\s*/

const digits: Readonly<Record<string, number>> = {
  〇: 0,
  零: 0,
  一: 1,
  二: 2,
  两: 2,
  三: 3,
  四: 4,
  五: 5,
  六: 6,
  七: 7,
  八: 8,
  九: 9,
}
const units: Readonly<Record<string, number>> = { 十: 10, 百: 100, 千: 1000 }

/** Takes a leading 第…章 off a title. The number is 0 where there is none or it can't be read. */
export function splitChapterTitle(title: string): { readonly number: number; readonly rest: string } {
  const trimmed = title.trim()
  const match = ordinalPrefix.exec(trimmed)
  if (!match) return { number: 0, rest: trimmed }
  const number = readNumeral(match[1]!)
  return { number: Number.isSafeInteger(number) ? number : 0, rest: trimmed.slice(match[0].length).trim() }
}

function readNumeral(text: string): number {
  if (/^\d+$/.test(text)) return Number(text)
  let sum = 0
  let digit: number | null = null
  for (const character of text) {
    const unit = units[character]
    if (unit !== undefined) {
      // 十二 is 12: a unit without a digit stands for one of it.
      sum += (digit ?? 1) * unit
      digit = null
    } else {
      const value = digits[character]
      if (value === undefined) return 0
      // 一〇五 is written figure by figure, as 105 is.
      digit = (digit ?? 0) * 10 + value
    }
  }
  return sum + (digit ?? 0)
}
