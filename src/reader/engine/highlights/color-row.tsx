import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { useText } from '../../../text/use-text'
import { type ReaderHighlightColor, readerHighlightColors } from '../../look/highlight-color'
import styles from './color-row.module.css'

interface ColorRowProps {
  readonly colorKey: string | null
  readonly isEnabled: boolean
  readonly onChosen: (color: ReaderHighlightColor) => void
}

const colors = Object.keys(readerHighlightColors) as ReaderHighlightColor[]

/** The colours of highlights, of which one is chosen. */
export function ColorRow({ colorKey, isEnabled, onChosen }: ColorRowProps) {
  const text = useText(VarnelReaderHighlightText)
  const current = colors.find((color) => color === colorKey) ?? 'yellow'
  return (
    <div class={styles.row}>
      <span class={styles.label}>{text.colorLabel}</span>
      {colors.map((color) => (
        <button
          key={color}
          type="button"
          class={styles.swatch}
          style={{ '--hue': readerHighlightColors[color] }}
          disabled={!isEnabled}
          aria-pressed={color === current}
          aria-label={text.colorName(color)}
          onClick={() => color !== current && onChosen(color)}
          data-key={`reader-highlight-color-${color}`}
        />
      ))}
    </div>
  )
}
