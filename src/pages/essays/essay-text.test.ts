import { expect, it } from 'vitest'
import { EssayPicture, essayBlocks, movedParts, openEssayText } from './essay-text'

const image = (imageId: string) => ({ image: { imageId, url: 'x', width: null, height: null } })

/** What is sent after the text has become another one. */
function edited(after: string, { adds = false, removes = false } = {}) {
  const { text, parts } = openEssayText([{ text: '一 ' }, image('a'), { text: '二' }])
  const kept = parts.flatMap((part) => ('picture' in part && !removes ? part.picture : []))
  const pictures = [...kept, ...(adds ? [new EssayPicture(new Blob(), 'new')] : [])]
  const isUnchanged = after === text
  const blocks = essayBlocks({
    text: after,
    parts: isUnchanged ? parts : movedParts(parts, text, after),
    pictures,
    isUnchanged,
  })
  return blocks.map((block) => ('text' in block ? block.text : `(${block.imageId})`)).join('|')
}

it.each([
  ['一 \n二', {}, '一 |(a)|二'],
  ['一一 \n二', {}, '一一|(a)|二'],
  ['一 三\n二', {}, '一 三|(a)|二'],
  ['一 \n二二', {}, '一|(a)|二二'],
  ['二', {}, '(a)|二'],
  ['新', {}, '新|(a)'],
  ['一 \n二', { removes: true, adds: true }, '一 |二|(new)'],
])('keeps pictures where they were between the words: %j', (after, changes, sent) => {
  expect(edited(after, changes)).toBe(sent)
})

it('sets the pictures of a new essay before its words', () => {
  const pictures = [new EssayPicture(new Blob(), '1'), new EssayPicture(new Blob(), null)]
  expect(essayBlocks({ text: ' 一 ', parts: [], pictures, isUnchanged: false })).toEqual([
    { imageId: '1' },
    { text: '一' },
  ])
})
