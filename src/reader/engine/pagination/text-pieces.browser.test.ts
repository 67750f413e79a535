/*
 * Lays out Lao and Thai text with the browser's own layout and checks where lines begin. A page is
 * as high as one line, 10 times 2, so each page's first paragraph starts where a line does.
 */
import { expect, it } from 'vitest'
import { browserTextLayout } from '../layout/browser-text-layout'
import { ReaderPaginator } from './reader-paginator'
import { testChapter, testMetrics } from './test-chapter'

it.each([
  ['lo', 'ລົມພັດຄ່ອຍໆຜ່ານໄປເລື້ອຍໆຈົນຮອດຄໍ່າ ຫນັງສືຕ່າງ ໆ ທີ່ຢູ່ໃນຫ້ອງນັ້ນ'],
  ['th', 'หนังสือต่าง ๆ ที่อยู่ในห้องนั้น บ่อย ๆ และช้า ๆ'],
])('begins no line with a sign that repeats the word before it: %s', (locale, body) => {
  // Both page heights must stay equal to the line height, or line beginnings inside a page would
  // go unchecked.
  const [baseStyle, height] = [{ fontSize: 10, lineHeight: 2, locale }, 20]
  for (let width = 60; width < 130; width += 3) {
    const metrics = testMetrics({ baseStyle, width, firstPageHeight: height, pageHeight: height })
    const lines = ReaderPaginator.layout(testChapter([body]), metrics, browserTextLayout)
    expect(lines.length).toBeGreaterThan(1)
    for (const { paragraphs } of lines) expect(body.slice(paragraphs[0]!.start)).not.toMatch(/^[ໆๆ]/)
  }
})
