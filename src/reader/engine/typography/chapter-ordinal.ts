import { VarnelReaderChapterHeadingText } from '../../../text/groups/reader/chapter-heading-text'
import { VarnelLocaleTag } from '../../../text/locale-tag'
import { useText } from '../../../text/use-text'
import { VarnelTypographyState } from '../../../ui/type/typography-state'

const figures = '一二三四五六七八九'

/** A chapter's number as words of the interface language: "Chapter 12", 第十二章. */
export function useChapterOrdinal(): (number: number) => string {
  const { ordinal } = useText(VarnelReaderChapterHeadingText)
  const isChinese = VarnelLocaleTag.parse(VarnelTypographyState.locale.value.tag).language === 'zh'
  return (number) =>
    ordinal({ chapter: isChinese && number >= 1 && number <= 99 ? chineseNumeral(number) : String(number) })
}

function chineseNumeral(number: number): string {
  const [tens, ones] = [Math.floor(number / 10), number % 10]
  const head = tens === 0 ? '' : `${tens === 1 ? '' : figures[tens - 1]}十`
  return head + (ones === 0 ? '' : figures[ones - 1])
}
