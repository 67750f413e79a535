import { VarnelComponentsText } from '../../text/groups/components/language-text'
import { useText } from '../../text/use-text'
import type { VarnelLanguageRatio } from './language-ratio'
import { VarnelSupportedLanguage } from './supported-language'
import styles from './varnel-language-legend.module.css'
import { VarnelLanguageRatioBar } from './varnel-language-ratio-bar'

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
      <VarnelLanguageRatioBar ratios={ratios} />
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
