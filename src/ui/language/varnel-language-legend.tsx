import { VarnelComponentsText } from '../../text/groups/components/language-text'
import { useText } from '../../text/use-text'
import { VarnelProgressBar } from '../states/varnel-progress-bar'
import type { VarnelLanguageRatio } from './language-ratio'
import { VarnelSupportedLanguage } from './supported-language'
import styles from './varnel-language-legend.module.css'

export interface VarnelLanguageLegendProps {
  readonly ratios: readonly VarnelLanguageRatio[]
  /** How many of them are told in words below the bar. */
  readonly maxItems: number
  readonly direction: 'horizontal' | 'vertical'
  readonly swatch: 'dot' | 'square'
}

export function VarnelLanguageLegend({ ratios, maxItems, direction, swatch }: VarnelLanguageLegendProps) {
  const text = useText(VarnelComponentsText)
  return (
    <div class={styles.legend}>
      <RatioBar ratios={ratios} />
      {ratios.length > 0 && (
        <ul class={styles[direction]}>
          {ratios.slice(0, maxItems).map(({ language, percent }) => (
            <li key={language} class={styles.line}>
              <span class={styles[swatch]} style={{ background: VarnelSupportedLanguage.colors(language).ink }} />
              {text.booklistLanguageRatio({
                language: VarnelSupportedLanguage.label(language),
                percent: Math.round(percent),
              })}
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}

const mostSegments = 4

/** The largest languages side by side, each in its colour. */
function RatioBar({ ratios }: Pick<VarnelLanguageLegendProps, 'ratios'>) {
  const shown = ratios
    .filter(({ percent }) => Number.isFinite(percent) && percent > 0)
    .sort((first, second) => second.percent - first.percent)
    .slice(0, mostSegments)
  const segments = shown.map(({ language, percent }) => ({
    value: percent,
    color: VarnelSupportedLanguage.colors(language).ink,
  }))
  return <VarnelProgressBar segments={segments} height={6} gap={4} />
}
