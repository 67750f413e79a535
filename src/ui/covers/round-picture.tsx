import type { ComponentChildren } from 'preact'
import { usePicture } from '../images/use-picture'
import styles from './round-picture.module.css'

export interface RoundPictureProps {
  imageUrl?: string | null
  /** The diameter in pixels. */
  size: number
  /** Without a label the picture is decoration. */
  semanticLabel?: string
  /** Stands in until the picture is there. */
  children: ComponentChildren
}

export function RoundPicture({ imageUrl, size, semanticLabel, children }: RoundPictureProps) {
  const picture = usePicture(imageUrl)
  return (
    <span
      class={styles.circle}
      style={{ '--size': `${size}px` }}
      role="img"
      aria-label={semanticLabel}
      aria-hidden={semanticLabel === undefined}
    >
      {picture.state !== 'shown' && children}
      {picture.image && <img {...picture.image} class={styles.picture} alt="" />}
    </span>
  )
}
