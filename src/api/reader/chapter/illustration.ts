import { type Json, jsonInt, jsonList, jsonString } from '../../../core/json'
import { publicImageUrl } from './public-image-url'

export interface ReaderIllustration {
  /** 64 lowercase hexadecimal digits: the picture's identity. */
  readonly sha256: string
  readonly alt: string
  /** 0 when unknown. */
  readonly width: number
  readonly height: number
  readonly url: string | null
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

export const ReaderIllustration = {
  /** The picture a text consists of, white space around it aside. */
  referenceIn(text: string): { readonly alt: string; readonly sha256: string } | null {
    const [, alt, sha256] = wholeBodyReference.exec(text.trim()) ?? []
    return alt === undefined || sha256 === undefined ? null : { alt: alt.trim(), sha256 }
  },

  illustrationFor(text: string, imageOf: ReaderIllustrationLookup): ReaderIllustration | null {
    const found = ReaderIllustration.referenceIn(text)
    return found && imageOf(found.alt, found.sha256)
  },

  mediaRuns(body: string, imageOf: ReaderIllustrationLookup): readonly ReaderMediaRun[] {
    const runs: ReaderMediaRun[] = []
    let end = 0
    for (const match of body.matchAll(embeddedReferences)) {
      if (match.index > end) runs.push({ image: null, text: body.slice(end, match.index) })
      runs.push({ image: imageOf(match[1]!.trim(), match[2]!), text: '' })
      end = match.index + match[0].length
    }
    if (end < body.length) runs.push({ image: null, text: body.slice(end) })
    return runs
  },
}

/** Finds the picture of a digest while a chapter's text is read. */
export type ReaderIllustrationLookup = (alt: string, sha256: string) => ReaderIllustration

/**
 * Looks pictures up in the list that came with the text. One the list doesn't name is still a picture: of unknown size
 * and without an address.
 */
export function readerIllustrationLookup(map: Json, key: string): ReaderIllustrationLookup {
  const entries = new Map(jsonList(map, key, (entry) => [jsonString(entry, 'sha256'), entry]))
  return (alt, sha256) => {
    const entry = entries.get(sha256) ?? {}
    return {
      sha256,
      alt,
      width: pixelsIn(entry, 'width'),
      height: pixelsIn(entry, 'height'),
      url: publicImageUrl(jsonString(entry, 'url')),
    }
  }
}

/** More than any device decodes: a picture that claimed it would leave a page of nothing but its frame. */
const largestPicture = 0xffff

function pixelsIn(entry: Json, key: string): number {
  const pixels = jsonInt(entry, key)
  return pixels > 0 && pixels <= largestPicture ? pixels : 0
}
