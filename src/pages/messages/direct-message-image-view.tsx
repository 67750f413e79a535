import { usePicture } from '../../ui/images/use-picture'
import styles from './direct-message-image-view.module.css'

interface DirectMessageImageViewProps {
  /** Null while it is on its way, and where it can't be had. */
  readonly picture: Blob | null
  /** Shows all of it; otherwise it fills its room. */
  readonly isWhole?: boolean
}

/** A picture that somebody has sent; a quiet ground until it is there. */
export function DirectMessageImageView({ picture, isWhole = false }: DirectMessageImageViewProps) {
  const { image } = usePicture(picture)
  return (
    <span class={isWhole ? `${styles.ground} ${styles.whole}` : styles.ground}>
      {image && <img {...image} alt="" />}
    </span>
  )
}
