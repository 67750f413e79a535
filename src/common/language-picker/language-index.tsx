import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import type { LanguageSection } from './language-choice'
import styles from './language-index.module.css'

interface LanguageIndexProps {
  readonly sections: readonly LanguageSection[]
  /** Beside the list, or large in its place. */
  readonly look: 'side' | 'grid'
  readonly onPicked: (letter: string) => void
}

/** The first letters, to jump to. */
export const LanguageIndex = ({ sections, look, onPicked }: LanguageIndexProps) => (
  <div class={styles[look]} data-key={look === 'grid' ? 'language-index-grid' : undefined}>
    {sections.map(({ letter }) => (
      <VarnelPressable
        key={letter}
        class={styles.letter}
        onTap={() => onPicked(letter)}
        data-key={`language-${look === 'grid' ? 'grid' : 'index'}-${letter}`}
      >
        {letter}
      </VarnelPressable>
    ))}
  </div>
)
