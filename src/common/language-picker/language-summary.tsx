import { LanguageOption } from '../../api/languages/language-option'
import { keyboardInset } from '../../platform/screen'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { BookTagRemovableChip } from '../book-tags/book-tag-removable-chip'
import { type LanguageChoice, labelOfLanguage } from './language-choice'
import styles from './language-summary.module.css'

/** The chosen languages, each to be taken away; makes room while the keyboard is up. */
export function LanguageSummary({ choice }: { choice: LanguageChoice }) {
  const text = useText(VarnelBookTagText)
  if (keyboardInset.value > 0) return null
  const labelOf = (tag: string) => {
    const option = choice.options.find((it) => LanguageOption.localeTag(it) === tag)
    return option ? labelOfLanguage(option) : tag
  }
  return (
    <div class={styles.summary}>
      <VarnelButton
        label={text.all}
        variant="plain"
        onPressed={choice.selected.size > 0 ? () => choice.clear() : undefined}
      />
      {[...choice.selected].map((tag) => (
        <BookTagRemovableChip
          key={tag}
          label={labelOf(tag)}
          onRemove={() => choice.toggle(tag)}
          data-key={`language-summary-${tag}`}
        />
      ))}
    </div>
  )
}
