import { usePicture } from '../images/use-picture'
import { RoundPicture } from './round-picture'
import { VarnelAvatar } from './varnel-avatar'
import styles from './varnel-collection-avatar.module.css'

export interface VarnelAvatarTile {
  readonly imageUrl?: string | null
  /** A CSS colour, seen until the picture is there. */
  readonly color?: string | null
}

export interface VarnelCollectionAvatarProps {
  name: string
  /** What lies in the collection; the first four are shown. */
  tiles: readonly VarnelAvatarTile[]
  /** The collection's own cover, which goes before the tiles. */
  imageUrl?: string | null
  /** The diameter in pixels. */
  size: number
}

/** The round thumbnail of a booklist. */
export function VarnelCollectionAvatar({ name, tiles, imageUrl, size }: VarnelCollectionAvatarProps) {
  return (
    <RoundPicture imageUrl={imageUrl} size={size}>
      {tiles.length === 0 ? (
        <VarnelAvatar name={name} size={size} />
      ) : (
        <span class={styles.tiles} data-count={Math.min(tiles.length, 4)}>
          {tiles.slice(0, 4).map((tile, index) => (
            <Tile key={index} {...tile} />
          ))}
        </span>
      )}
    </RoundPicture>
  )
}

function Tile({ imageUrl, color }: VarnelAvatarTile) {
  const picture = usePicture(imageUrl)
  return (
    <span class={styles.tile} style={{ background: color ?? undefined }}>
      {picture.image && <img {...picture.image} class={styles.picture} alt="" />}
    </span>
  )
}
