import { type IconDrawing, iconDrawings } from './icon-drawings'
import styles from './varnel-icon.module.css'

export type VarnelIconName = keyof typeof iconDrawings

export type VarnelIconState = 'defaultState' | 'active'

export interface VarnelIconProps {
  name: VarnelIconName
  /** `active` marks something selected or switched on. */
  state?: VarnelIconState
  /** The edge of the square it fills, in pixels. */
  size: number
  /** Any CSS colour. Alone it tints the whole icon; for a translucent icon, set the opacity of what holds it. */
  color?: string
  /** Colours the accent parts of the active drawing, and asks for that drawing. */
  accentColor?: string
  /** Turned clockwise, for a chevron that points up or down. */
  quarterTurns?: 1 | 2 | 3
}

const layers = [
  'accentSolid',
  'solid',
  'line',
  'accentLine',
  'bold',
  'accentBold',
] as const satisfies (keyof IconDrawing)[]

const pointsAlongText = (name: VarnelIconName) => name === 'back' || name === 'chevronRight'

/** A picture without words: whoever holds it gives the label. */
export function VarnelIcon({ name, state = 'defaultState', size, color, accentColor, quarterTurns }: VarnelIconProps) {
  const isActive = state === 'active' || accentColor !== undefined
  const drawing: IconDrawing = iconDrawings[name][isActive ? 1 : 0]
  const keepsOwnColors = name === 'verified' || (name === 'sparkle' && isActive)
  const classes = [styles.icon, keepsOwnColors && styles.ownColors]
  if (quarterTurns === undefined && pointsAlongText(name)) classes.push(styles.followsText)
  return (
    <svg
      class={classes.filter(Boolean).join(' ')}
      style={{
        '--icon-ink': color,
        '--icon-accent': accentColor ?? color,
        rotate: quarterTurns && `${quarterTurns * 90}deg`,
      }}
      viewBox="0 0 24 24"
      width={size}
      height={size}
      aria-hidden="true"
    >
      {layers.map((layer) => drawing[layer] && <path key={layer} class={styles[layer]} d={drawing[layer]} />)}
    </svg>
  )
}
