import type { ComponentChildren } from 'preact'
import { cssLength, type Length } from '../theme/length'
import styles from './varnel-container.module.css'

export interface VarnelContainerProps {
  readonly children: ComponentChildren
  /** As wide as there is room, unless one of these is given. */
  readonly minWidth?: Length
  readonly maxWidth?: Length
  readonly minHeight?: Length
  /** A colour or a gradient. */
  readonly background?: string
  /** The colour of the hairline around it; null for none. */
  readonly line?: string | null
  readonly radius?: Length
  /** As in a style sheet. */
  readonly padding?: string
  readonly 'data-key'?: string
}

/** The rounded ground of every card. */
export function VarnelContainer(props: VarnelContainerProps) {
  const { children, minWidth, maxWidth, background, line, radius, padding } = props
  const hugs = minWidth !== undefined || maxWidth !== undefined
  const look = {
    'min-width': cssLength(minWidth),
    'max-width': cssLength(maxWidth),
    'min-height': cssLength(props.minHeight),
    background,
    'box-shadow': line === undefined ? undefined : line === null ? 'none' : `inset 0 0 0 1px ${line}`,
    'border-radius': cssLength(radius),
    padding,
  }
  return (
    <div
      class={hugs ? `${styles.container} ${styles.hugs}` : styles.container}
      style={look}
      data-key={props['data-key']}
    >
      {children}
    </div>
  )
}
