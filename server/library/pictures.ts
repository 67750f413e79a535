import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

export interface Picture {
  readonly name: string
  readonly svg: string
  /** By this digest the text of a chapter names the picture. */
  readonly sha256: string
  readonly width: number
  readonly height: number
}

const files = import.meta.glob<string>('./pictures/*.svg', { query: '?raw', import: 'default', eager: true })

/** The pictures of the library, drawn for it. */
export const pictures: ReadonlyMap<string, Picture> = new Map(
  Object.entries(files).map(([file, svg]) => {
    const name = file.slice('./pictures/'.length, -'.svg'.length)
    const [, width, height] = /viewBox="0 0 (\d+) (\d+)"/.exec(svg)!
    const digest = bytesToHex(sha256(utf8ToBytes(svg)))
    return [name, { name, svg, sha256: digest, width: Number(width), height: Number(height) }]
  }),
)

function pictureNamed(name: string): Picture {
  const picture = pictures.get(name)
  if (!picture) throw new Error(`The library has no picture "${name}"`)
  return picture
}

/** How a chapter's text shows a picture. */
export const pictureInText = (name: string, alt: string): string =>
  `![${alt}](varnel-epub:${pictureNamed(name).sha256})`

export const picturePath = '/media/pictures/'
export const pictureAddress = (origin: string, name: string): string => `${origin}${picturePath}${name}.svg`
