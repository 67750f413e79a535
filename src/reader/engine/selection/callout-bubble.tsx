/*
 * Draws a bubble in three layers of one outline: a blurred shadow, the clipped box with the
 * children, and a thin rim on top. The shadow's drawing is larger than the bubble on every side
 * and pulled back by a negative margin, so that its coordinates still match the outline's.
 */
import type { ComponentChildren } from 'preact'
import { useId } from 'preact/hooks'
import styles from './callout-bubble.module.css'
import { type Callout, calloutArrowHeight, calloutPath } from './callout-path'

interface CalloutBubbleProps {
  readonly callout: Callout
  /** As wide as the bubble, and as high without its arrow. */
  readonly children: ComponentChildren
}

/**
 * The rim's path is inset by half of this, since a stroke spreads to both sides of its path and
 * would otherwise reach outside the box.
 */
const rim = 1.15
/** How far the shadow reaches. */
const shade = 32

/** A piece of dark glass that points at something. The shadow lies only around it, so that the glass stays clear. */
export function CalloutBubble({ callout, children }: CalloutBubbleProps) {
  // Ids hold for the whole document, so each bubble needs its own, or its references could find
  // another bubble's gradient, filter or clip path.
  const light = useId()
  const { width, height, pointsUp } = callout
  const outline = calloutPath(callout)
  // A bubble of 200 by 60 gets a drawing of 264 by 124 that begins at -32, -32.
  const [full, high] = [width + 2 * shade, height + 2 * shade]
  const frame = { x: -shade, y: -shade, width: full, height: high }
  return (
    <div class={styles.bubble} style={{ width: `${width}px`, height: `${height}px` }}>
      <svg
        class={styles.shadow}
        style={{ margin: `-${shade}px` }}
        width={full}
        height={high}
        viewBox={`-${shade} -${shade} ${full} ${high}`}
        aria-hidden="true"
      >
        <filter id={`${light}-blur`} filterUnits="userSpaceOnUse" {...frame}>
          <feGaussianBlur stdDeviation="9" />
        </filter>
        <clipPath id={`${light}-around`}>
          <path clip-rule="evenodd" d={`M-${shade}-${shade}h${full}v${high}h-${full}Z${outline}`} />
        </clipPath>
        <g clip-path={`url(#${light}-around)`}>
          <path d={outline} transform="translate(0 5)" filter={`url(#${light}-blur)`} />
        </g>
      </svg>
      <div
        class={styles.glass}
        style={{ clipPath: `path("${outline}")`, paddingBlockStart: pointsUp ? `${calloutArrowHeight}px` : undefined }}
      >
        {children}
      </div>
      <svg class={styles.rim} width={width} height={height} aria-hidden="true">
        <linearGradient id={light} x2="0" y2="1">
          <stop stop-opacity="0.72" />
          <stop offset="0.52" stop-opacity="0.24" />
          <stop offset="1" stop-opacity="0.76" />
        </linearGradient>
        <path d={calloutPath(callout, rim / 2)} stroke={`url(#${light})`} stroke-width={rim} />
      </svg>
    </div>
  )
}
