import { expect, it } from 'vitest'
import { provideTexts } from '../../provide-texts'
import { textNow } from '../../use-text'
import { otherTitles, VarnelBookDetailPageText } from './book-detail-text'

it('names the titles that the page does not show yet', async () => {
  await provideTexts('zh-Hans')
  const named = (...alternate: string[]) =>
    otherTitles(textNow(VarnelBookDetailPageText), { shown: '《雨夜》', original: ' Night Rain ', alternate })
  expect(named('《夜雨》', '雨夜', 'Night Rain', '渡口')).toBe('又名：夜雨、渡口')
  expect(named('《雨夜》', '《 》')).toBeNull()
})
