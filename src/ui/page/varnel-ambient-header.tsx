import { hue, type Rgb } from '../../core/cover-colors'
import styles from './varnel-ambient-header.module.css'

export interface VarnelAmbientHeaderProps {
  readonly color: Rgb | null
  readonly nextColor: Rgb | null
  /** How far the reader has gone from the one to the other, from 0 to 1. */
  readonly progress: number
}

/** Makes any cover's colour fit to lie behind text: no more than 60 % saturated, no less than 62 % light. */
export function washOf(color: Rgb): string {
  const [high, low] = [Math.max(...color) / 255, Math.min(...color) / 255]
  const lightness = (high + low) / 2
  const saturation = high === low ? 0 : (high - low) / (1 - Math.abs(2 * lightness - 1))
  const percent = (share: number) => `${share * 100}%`
  return `hsl(${saturation && hue(color)} ${percent(Math.min(saturation, 0.6))} ${percent(Math.max(lightness, 0.62))})`
}

/** The glow at the top of the home feed, in the colour of the card that shows. */
export function VarnelAmbientHeader({ color, nextColor, progress }: VarnelAmbientHeaderProps) {
  const share = Math.min(1, Math.max(0, progress))
  if ((color === null || share === 1) && (nextColor === null || share === 0)) return null
  const washes = {
    '--wash': washOf(color ?? nextColor!),
    '--next-wash': washOf(nextColor ?? color!),
    // Where one side has no colour, the other one fades in or out.
    '--strength': `${color === null ? share * 100 : nextColor === null ? (1 - share) * 100 : 100}%`,
    '--share': `${share * 100}%`,
  }
  return <div class={styles.header} style={washes} aria-hidden="true" />
}
