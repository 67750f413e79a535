import { VarnelLocaleTag } from '../../text/locale-tag'

/** Whether a mark made in one language belongs into a text of another; an unnamed one always does. */
export function isMarkFor(markLocale: string, textLocale: string | null): boolean {
  if (!markLocale.trim() || !textLocale?.trim()) return true
  const [mark, text] = [VarnelLocaleTag.parse(markLocale), VarnelLocaleTag.parse(textLocale)]
  if (mark.tag === text.tag) return true
  if (VarnelLocaleTag.languageNameKey(mark) !== VarnelLocaleTag.languageNameKey(text)) return false
  if (mark.script && text.script && mark.script !== text.script) return false
  return !mark.region || !text.region || mark.region === text.region
}
