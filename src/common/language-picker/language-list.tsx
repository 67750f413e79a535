import type { RefObject } from 'preact'
import type { LanguageOption } from '../../api/languages/i18n-language-api'
import { reducedMotion } from '../../platform/motion-preference'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { type LanguageSection, labelOfLanguage } from './language-choice'
import styles from './language-list.module.css'

interface LanguageListProps {
  readonly scroller: RefObject<HTMLDivElement | null>
  readonly sections: readonly LanguageSection[]
  readonly selected: ReadonlySet<string>
  readonly multiple: boolean
  readonly onPicked: (tag: string) => void
}

export function LanguageList({ scroller, sections, selected, multiple, onPicked }: LanguageListProps) {
  return (
    <div ref={scroller} class={styles.list}>
      {sections.map(({ letter, options }) => (
        <section key={letter} data-letter={letter}>
          <h3 class={styles.letter}>{letter}</h3>
          {options.map((option) => {
            const tag = option.localeTag
            const isSelected = selected.has(tag)
            return (
              <VarnelPressable
                key={tag}
                class={styles.row}
                pressedScale={1}
                onTap={() => onPicked(tag)}
                aria-pressed={isSelected}
                data-key={`search-language-option-${tag}`}
              >
                <Names option={option} tag={tag} />
                {multiple ? (
                  <span class={isSelected ? `${styles.ring} ${styles.chosen}` : styles.ring}>
                    {isSelected && <VarnelIcon name="check" size={12} color="var(--background)" />}
                  </span>
                ) : (
                  isSelected && <VarnelIcon name="check" size={24} color="var(--accent)" />
                )}
              </VarnelPressable>
            )
          })}
        </section>
      ))}
    </div>
  )
}

/** Scrolls to the first language under a letter. */
LanguageList.reveal = (list: HTMLElement | null, letter: string) => {
  const section = list?.querySelector<HTMLElement>(`[data-letter="${CSS.escape(letter)}"]`)
  if (section) list!.scrollTo({ top: section.offsetTop, behavior: reducedMotion.peek() ? 'instant' : 'smooth' })
}

function Names({ option, tag }: { option: LanguageOption; tag: string }) {
  const title = labelOfLanguage(option)
  const native = option.nativeName === title ? '' : option.nativeName
  return (
    <span class={styles.names}>
      <span class={styles.title}>{title}</span>
      <span class={styles.subtitle}>{[...new Set([native, tag])].filter(Boolean).join(' · ')}</span>
    </span>
  )
}
