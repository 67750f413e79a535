import type { ComponentChildren } from 'preact'
import { useId } from 'preact/hooks'
import styles from './callout-bubble.module.css'
import { type Callout, calloutArrowHeight, calloutPath } from './callout-path'

interface CalloutBubbleProps {
  readonly callout: Callout
  /** As wide as the bubble, and as high without its arrow. */
  readonly children: ComponentChildren
}

const rim = 1.15
/** How far the shadow reaches. Its drawing has room for it, since WebKit blurs nothing beyond a drawing's edge. */
const shade = 32

/** A piece of dark glass that points at something. The shadow lies only around it, so that the glass stays clear. */
export function CalloutBubble({ callout, children }: CalloutBubbleProps) {
  const light = useId()
  const { width, height, pointsUp } = callout
  const outline = calloutPath(callout)
  const [right, bottom] = [width + shade, height + shade]
  const around = `M-${shade}-${shade}V${bottom}H${right}V-${shade}Z`
  return (
    <div class={styles.bubble} style={{ width: `${width}px`, height: `${height}px` }}>
      <div class={styles.around} style={{ clipPath: `path(evenodd, "${around}${outline}")` }}>
        <svg
          class={styles.shadow}
          style={{ margin: `-${shade}px` }}
          width={width + 2 * shade}
          height={height + 2 * shade}
          viewBox={`-${shade} -${shade} ${width + 2 * shade} ${height + 2 * shade}`}
          aria-hidden="true"
        >
          <path d={outline} />
        </svg>
      </div>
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
