import { hue, type Rgb } from '../../core/cover-colors'

/** Makes any cover's colour fit to lie behind text: no more than 60 % saturated, no less than 62 % light. */
export function washOf(color: Rgb): string {
  const [high, low] = [Math.max(...color) / 255, Math.min(...color) / 255]
  const lightness = (high + low) / 2
  const saturation = high === low ? 0 : (high - low) / (1 - Math.abs(2 * lightness - 1))
  const percent = (share: number) => `${share * 100}%`
  return `hsl(${saturation && hue(color)} ${percent(Math.min(saturation, 0.6))} ${percent(Math.max(lightness, 0.62))})`
}
