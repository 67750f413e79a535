import { expect, it } from 'vitest'
import { ReaderEssay } from '../../../api/essays/essay'
import { type EssayPage, layOutEssay } from './essay-pages'

const room = { width: 300, height: 400, textScale: 1 }
const paragraph = 'The kettle was on, and nobody had come for it. '.repeat(3)

/** What is on each page: its words, a picture's id, or both. */
async function pagesOf(paragraphs: number, images: readonly string[], title = 'Tea') {
  const text = Array.from({ length: paragraphs }, () => paragraph).join('\n\n')
  const blocks = [
    { type: 'text', text },
    ...images.map((image_id) => ({ type: 'image', image: { image_id, url: image_id } })),
  ]
  const essay = ReaderEssay({ essay_id: 'essay', title, blocks })
  const pages = await new Promise<readonly EssayPage[]>((resolve) => {
    const show = (shown: readonly EssayPage[], areAll: boolean) => areAll && resolve(shown)
    layOutEssay(essay, room, { show, rest: () => Promise.resolve() })
  })
  return pages.map((page) => [page.isFirst && 'head', page.text && 'words', page.image?.imageId].filter(Boolean).join())
}

it('puts the first picture below the last words where there is room for it, and gives the others pages of their own', async () => {
  expect(await pagesOf(1, ['a', 'b', 'c'])).toEqual(['head,words,a', 'b', 'c'])
  expect(await pagesOf(2, ['a', 'b'])).toEqual(['head,words', 'a', 'b'])
  expect(await pagesOf(0, [])).toEqual(['head'])
})

it('leaves words that a long title has pushed off the first page to the next one', async () => {
  expect(await pagesOf(2, [])).toEqual(['head,words'])
  expect(await pagesOf(2, [], 'What the kettle said to the cup. '.repeat(7))).toEqual(['head,words', 'words'])
})
