import { firstGrapheme } from '../../core/graphemes'
import { RoundPicture } from './round-picture'
import styles from './varnel-avatar.module.css'

export interface VarnelAvatarProps {
  name: string
  imageUrl?: string | null
  /** The diameter in pixels. */
  size: number
  /** CSS colours of the initial's circle. */
  backgroundColor?: string
  foregroundColor?: string
  /** Without a label the avatar is decoration beside a name. */
  semanticLabel?: string
}

/** A reader's face, or the initial of the name. */
export function VarnelAvatar({ name, backgroundColor, foregroundColor, ...picture }: VarnelAvatarProps) {
  return (
    <RoundPicture {...picture}>
      <span class={styles.initial} style={{ background: backgroundColor, color: foregroundColor }}>
        {firstGrapheme(name.trim())}
      </span>
    </RoundPicture>
  )
}
