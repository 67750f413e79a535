import { cssLength, type Length } from '../theme/length'
import styles from './varnel-progress-bar.module.css'

export interface VarnelProgressSegment {
  /** The share of the bar, in relation to the others. */
  readonly value: number
  readonly color: string
}

export interface VarnelProgressBarProps {
  readonly segments: readonly VarnelProgressSegment[]
  /** Left out, the bar is as wide as there is room. */
  readonly width?: Length
  readonly height: number
  readonly gap?: number
  /** Of every segment; round ends when left out. */
  readonly borderRadius?: Length
}

export function VarnelProgressBar({ segments, width, height, gap = 0, borderRadius }: VarnelProgressBarProps) {
  const drawn = segments.filter(({ value }) => Number.isFinite(value) && value > 0)
  const total = drawn.reduce((sum, { value }) => sum + value, 0)
  const look = {
    width: cssLength(width),
    height: cssLength(height),
    gap: cssLength(gap),
    '--corner': cssLength(borderRadius),
  }
  return (
    <div class={styles.bar} style={look} aria-hidden="true">
      {drawn.map(({ value, color }, place) => (
        <span key={place} class={styles.segment} style={{ 'flex-grow': (100 * value) / total, background: color }} />
      ))}
    </div>
  )
}

export interface VarnelReadingProgressBarProps {
  /** From 0 to 1. */
  readonly progress: number
  readonly color: string
  readonly trackColor: string
}

/** One fraction: how far a book is read, or a download has come. */
export function VarnelReadingProgressBar({ progress, color, trackColor }: VarnelReadingProgressBarProps) {
  const done = Math.min(1, Math.max(0, progress))
  return (
    <VarnelProgressBar
      height={3}
      segments={[
        { value: done, color },
        { value: 1 - done, color: trackColor },
      ]}
    />
  )
}
