import { VarnelProgressBar } from '../states/varnel-progress-bar'
import type { Length } from '../theme/length'
import type { VarnelLanguageRatio } from './language-ratio'
import { VarnelSupportedLanguage } from './supported-language'

const mostSegments = 4

export interface VarnelLanguageRatioBarProps {
  readonly ratios: readonly VarnelLanguageRatio[]
  readonly width?: Length
  readonly borderRadius?: Length
}

/** The largest languages side by side, each in its colour. */
export function VarnelLanguageRatioBar({ ratios, width, borderRadius }: VarnelLanguageRatioBarProps) {
  const shown = ratios
    .filter(({ percent }) => Number.isFinite(percent) && percent > 0)
    .sort((first, second) => second.percent - first.percent)
    .slice(0, mostSegments)
  const segments = shown.map(({ language, percent }) => ({
    value: percent,
    color: VarnelSupportedLanguage.colors(language).ink,
  }))
  return <VarnelProgressBar segments={segments} width={width} height={6} gap={4} borderRadius={borderRadius} />
}
