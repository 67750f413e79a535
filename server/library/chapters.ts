import type { Chapter } from './chapter'
import { lampRiver } from './chapters/lamp-river'
import { nightPost } from './chapters/night-post'
import { rainTicket } from './chapters/rain-ticket'
import { twoLighthouses } from './chapters/two-lighthouses'
import { typeMuseum } from './chapters/type-museum'
import { umbrellaShop } from './chapters/umbrella-shop'
import { waterSeller } from './chapters/water-seller'

/** What the library has to read. */
export const chapters: readonly Chapter[] = [
  lampRiver,
  nightPost,
  twoLighthouses,
  typeMuseum,
  waterSeller,
  umbrellaShop,
  rainTicket,
]

/** The chapter over and over, without its marks, until it has so many characters; for measuring how fast text is set. */
export function plainChapter(chapter: Chapter, characters: number): Chapter {
  const prose = chapter.paragraphs.filter(({ body, format }) => !format && !body.startsWith('!['))
  const paragraphs: Chapter['paragraphs'][number][] = []
  for (let length = 0; length < characters; length += paragraphs.at(-1)!.body.length) {
    const { body } = prose[paragraphs.length % prose.length]!
    paragraphs.push({ body, marks: [], comment_count: 0 })
  }
  return { ...chapter, chapter_id: `${chapter.chapter_id}-${characters}`, paragraphs }
}
