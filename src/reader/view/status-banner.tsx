import { VarnelReaderText } from '../../text/groups/reader/reader-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import type { ReaderTranslations } from '../session/reader-translations'
import styles from './status-banner.module.css'

interface ReaderStatusBannerProps {
  readonly translations: ReaderTranslations
}

/** Tells over a text how its translation fares. It is pressed where that changes something. */
export function ReaderStatusBanner({ translations }: ReaderStatusBannerProps) {
  const text = useText(VarnelReaderText)
  const status = translations.banner.value
  if (!status) return null
  const label = text.translationStatus(status)
  const isPressable = status === 'ready' || status === 'stopped'
  return (
    <div class={styles.place} role="status" data-key="reader-status-banner">
      {isPressable ? (
        <VarnelPressable class={styles.banner} onTap={translations.tapBanner}>
          {label}
        </VarnelPressable>
      ) : (
        <p class={styles.banner}>{label}</p>
      )}
    </div>
  )
}
