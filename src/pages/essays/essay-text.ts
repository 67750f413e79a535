import type { ReaderEssayBlock } from '../../api/essays/essay'
import type { ReaderEssayDraftBlock } from '../../api/essays/reader-essay-api'

/** A picture of an essay that is being written: one that the server has, or one just chosen. */
export class EssayPicture {
  constructor(
    readonly chosen: Blob | null,
    /** None until it was sent. */
    public imageId: string | null,
  ) {}
}

/** Of what an essay was made before: words up to a place in the text that is written now, or a picture between them. */
export type EssayPart = { readonly end: number; readonly words: string } | { readonly picture: EssayPicture }

export interface OpenedEssay {
  readonly text: string
  readonly parts: readonly EssayPart[]
}

/** All words of an essay as one text, in which the author writes. */
export function openEssayText(blocks: readonly ReaderEssayBlock[]): OpenedEssay {
  let text = ''
  const parts = blocks.map((block): EssayPart => {
    if ('image' in block) return { picture: new EssayPicture(null, block.image.imageId) }
    text += `${text && '\n'}${block.text}`
    return { end: text.length, words: block.text }
  })
  return { text, parts }
}

/** Where the words between the pictures end, after the text has changed from one to the other. */
export function movedParts(parts: readonly EssayPart[], before: string, after: string): readonly EssayPart[] {
  let start = 0
  while (start < before.length && before[start] === after[start]) start++
  let [oldEnd, newEnd] = [before.length, after.length]
  while (oldEnd > start && newEnd > start && before[oldEnd - 1] === after[newEnd - 1]) {
    oldEnd--
    newEnd--
  }
  const moved = (end: number) => {
    if (end >= oldEnd) return end + newEnd - oldEnd
    return end < start ? end : newEnd
  }
  return parts.map((part) => ('end' in part ? { ...part, end: moved(part.end) } : part))
}

export interface WrittenEssay extends OpenedEssay {
  readonly pictures: readonly EssayPicture[]
  /** The words are those that the essay came with. */
  readonly isUnchanged: boolean
}

/** Words and pictures in their order; new pictures come first in a new essay, and last in one that had some. */
export function essayBlocks({ text, parts, pictures, isUnchanged }: WrittenEssay): readonly ReaderEssayDraftBlock[] {
  const words = (part: string) => (part.trim() === '' ? [] : [{ text: part.trim() }])
  const shown = (picture: EssayPicture) =>
    picture.imageId !== null && pictures.includes(picture) ? [{ imageId: picture.imageId }] : []
  const placed = parts.flatMap((part) => ('picture' in part ? part.picture : []))
  const added = pictures.filter((picture) => !placed.includes(picture)).flatMap(shown)
  if (parts.length === 0) return [...added, ...words(text)]
  let from = 0
  const former = parts.flatMap((part): readonly ReaderEssayDraftBlock[] => {
    if ('picture' in part) return shown(part.picture)
    const end = Math.min(Math.max(part.end, from), text.length)
    const written = text.slice(from, end)
    from = end
    return isUnchanged ? [{ text: part.words }] : words(written)
  })
  return [...former, ...words(text.slice(from)), ...added]
}
