import { type Json, jsonInt, jsonList, jsonString } from '../../../core/json'
import { type Field, type ModelOf, model } from '../../../core/model'
import { publicAddress } from '../../../core/public-address'

/** An image address from the server, or none. */
export const publicImageUrl =
  (key: string): Field<string | null> =>
  (map) =>
    publicAddress(jsonString(map, key))

/** More than any device decodes: a picture that claimed it would leave a page of nothing but its frame. */
const largestPicture = 0xffff

/** 0 when unknown. */
const pixels =
  (key: string): Field<number> =>
  (map) => {
    const size = jsonInt(map, key)
    return size > 0 && size <= largestPicture ? size : 0
  }

const Picture = model({ width: pixels('width'), height: pixels('height'), url: publicImageUrl('url') })

export interface ReaderIllustration extends ModelOf<typeof Picture> {
  /** 64 lowercase hexadecimal digits: the picture's identity. */
  readonly sha256: string
  readonly alt: string
}

/** A piece of a body that mixes text and pictures: an image with empty text, or text without an image. */
export interface ReaderMediaRun {
  readonly image: ReaderIllustration | null
  readonly text: string
}

// Chapter text names its pictures in markdown's image form, by digest instead of address.
const reference = String.raw`!\[([^\[\]\r\n]*)\]\(varnel-epub:([0-9a-f]{64})\)`
const wholeBodyReference = new RegExp(`^${reference}$`)
const embeddedReferences = new RegExp(reference, 'g')

/** Which picture a text stands for, and what it shows; null for words. */
export function readerPictureReference(text: string): Pick<ReaderIllustration, 'sha256' | 'alt'> | null {
  const [whole, alt = '', sha256 = ''] = wholeBodyReference.exec(text) ?? []
  return whole === undefined ? null : { sha256, alt: alt.trim() }
}

/** Finds the pictures that a chapter's text names in the list that came with it. */
export class ReaderIllustrations {
  private readonly entries: ReadonlyMap<string, Json>

  constructor(chapter: Json) {
    this.entries = new Map(jsonList(chapter, 'illustrations', (entry) => [jsonString(entry, 'sha256'), entry]))
  }

  /** The picture a text consists of, white space around it aside. */
  insteadOf(text: string): ReaderIllustration | null {
    const match = wholeBodyReference.exec(text.trim())
    return match && this.pictureOf(match)
  }

  runsIn(body: string): readonly ReaderMediaRun[] {
    const runs: ReaderMediaRun[] = []
    let end = 0
    for (const match of body.matchAll(embeddedReferences)) {
      if (match.index > end) runs.push({ image: null, text: body.slice(end, match.index) })
      runs.push({ image: this.pictureOf(match), text: '' })
      end = match.index + match[0].length
    }
    if (end < body.length) runs.push({ image: null, text: body.slice(end) })
    return runs
  }

  /** One that the list doesn't name is still a picture: of unknown size and without an address. */
  private pictureOf([, alt = '', sha256 = '']: RegExpMatchArray): ReaderIllustration {
    return { sha256, alt: alt.trim(), ...Picture(this.entries.get(sha256) ?? {}) }
  }
}
