import { existsSync, readFileSync } from 'node:fs'
import { namesIn, once, pathOf } from './files'
import { idOf } from './ids'
import { workOf } from './library'
import { personOf } from './people'

const kinds = { webp: 'image/webp', jpg: 'image/jpeg' } as const
type Kind = keyof typeof kinds

/** By their ids, the names of the pictures that people put into what they write. */
const photos = once(
  () =>
    new Map(
      namesIn('pictures')
        .flatMap((file) => (file.endsWith('.webp') ? [file.slice(0, -5)] : []))
        .map((name) => [idOf('photo', name), name]),
    ),
)
export const photoOf = (name: string): string | null => {
  const id = idOf('photo', name)
  return photos().has(id) ? id : null
}

/** Where the picture of something may lie, without the ending that tells its kind. */
const places = {
  covers: (id: string) => {
    const work = workOf(id)
    return work && pathOf('works', work.name, 'cover')
  },
  people: (id: string) => {
    const person = personOf(id)
    return person && pathOf('people', person.slug)
  },
  photos: (id: string) => {
    const name = photos().get(id)
    return name && pathOf('pictures', name)
  },
} as const

export type Album = keyof typeof places
export const isAlbum = (name: string): name is Album => Object.hasOwn(places, name)

function kindOf(album: Album, id: string): Kind | null {
  const place = places[album](id)
  const endings = Object.keys(kinds) as readonly Kind[]
  return (place && endings.find((ending) => existsSync(`${place}.${ending}`))) || null
}

/** The public address of a picture; none for what has no picture. */
export function mediaAddress(origin: string, album: Album, id: string): string | null {
  const sent = album === 'covers' && workOf(id)?.sentCover
  if (sent) return origin + sent
  const kind = kindOf(album, id)
  return kind && `${origin}/media/${album}/${id}.${kind}`
}

export function readMedia(
  album: Album,
  id: string,
): { readonly type: string; readonly bytes: Uint8Array<ArrayBuffer> } | null {
  const kind = kindOf(album, id)
  return kind && { type: kinds[kind], bytes: new Uint8Array(readFileSync(`${places[album](id)}.${kind}`)) }
}
