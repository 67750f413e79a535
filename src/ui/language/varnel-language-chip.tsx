import { VarnelSupportedLanguage } from './supported-language'
import styles from './varnel-language-chip.module.css'

/** The name of a language in its own colours. */
export function VarnelLanguageChip({ language }: { language: VarnelSupportedLanguage }) {
  const { tint, ink } = VarnelSupportedLanguage.colors(language)
  return (
    <span class={styles.chip} style={{ '--tint': tint, '--ink': ink }}>
      {VarnelSupportedLanguage.label(language)}
    </span>
  )
}
