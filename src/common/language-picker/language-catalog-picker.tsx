import { useRef } from 'preact/hooks'
import type { LanguageOption } from '../../api/languages/i18n-language-api'
import { closeKeyboard, keyboardInset } from '../../platform/screen'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { VarnelHomePageText } from '../../text/groups/home/home-text'
import { VarnelReaderDirectoryText } from '../../text/groups/reader/directory-text'
import { VarnelShelfPageText } from '../../text/groups/shelf/shelf-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelRemovableChip } from '../../ui/controls/varnel-removable-chip'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import styles from './language-catalog-picker.module.css'
import { LanguageChoice, type LanguageSection, labelOfLanguage } from './language-choice'
import { LanguageList } from './language-list'

export interface LanguageCatalogPickerProps {
  readonly title: string
  readonly options: readonly LanguageOption[]
  /** Tags; one that the catalogue lacks is kept as it is. */
  readonly initialSelection: Iterable<string>
  /** Several languages, to be confirmed, instead of one that closes the sheet. */
  readonly multiple: boolean
}

export const LanguageCatalogPicker = {
  /** The chosen tags; nothing when the reader went away without a choice. */
  show({ title, options, initialSelection, multiple }: LanguageCatalogPickerProps) {
    const choice = new LanguageChoice(options, initialSelection)
    return VarnelSheet.show<ReadonlySet<string>>(
      ({ close }) => <PickerBody title={title} multiple={multiple} choice={choice} onPicked={close} />,
      { controller: choice, height: 'calc(100dvh - var(--safe-top) - 56px)' },
    )
  },
}

interface PickerBodyProps {
  readonly title: string
  readonly multiple: boolean
  readonly choice: LanguageChoice
  readonly onPicked: (tags: ReadonlySet<string>) => void
}

function PickerBody({ title, multiple, choice, onPicked }: PickerBodyProps) {
  const [home, directory, shelf] = [
    useText(VarnelHomePageText),
    useText(VarnelReaderDirectoryText),
    useText(VarnelShelfPageText),
  ]
  const list = useRef<HTMLDivElement>(null)
  const sections = choice.sections.value
  const isIndexOpen = choice.isIndexOpen.value
  const count = choice.selected.size

  const jumpTo = (letter: string) => {
    choice.isIndexOpen.value = false
    requestAnimationFrame(() => LanguageList.reveal(list.current, letter))
  }
  const switchIndex = () => {
    closeKeyboard()
    choice.isIndexOpen.value = !isIndexOpen
  }

  return (
    <div class={styles.body}>
      <VarnelSheetHeader title={title} trailing={multiple && count > 0 ? String(count) : undefined} />
      <div class={styles.search}>
        <VarnelInput
          text={choice.searchText}
          hint={home.searchSemanticLabel}
          onChanged={() => list.current?.scrollTo({ top: 0, behavior: 'instant' })}
          data-key="language-catalog-search"
        />
        {sections.length > 1 && (
          <VarnelButton
            label="A–Z"
            variant="neutral"
            size="large"
            expand={false}
            onPressed={switchIndex}
            aria-pressed={isIndexOpen}
            data-key="language-index-open"
          />
        )}
      </div>
      {multiple && !isIndexOpen && <LanguageSummary choice={choice} />}
      {isIndexOpen ? (
        <LanguageIndex sections={sections} look="grid" onPicked={jumpTo} />
      ) : sections.length === 0 ? (
        <p class={styles.empty}>{directory.searchEmpty}</p>
      ) : (
        <div class={styles.languages}>
          <LanguageList
            scroller={list}
            sections={sections}
            selected={choice.selected}
            multiple={multiple}
            onPicked={(tag) => (multiple ? choice.toggle(tag) : onPicked(new Set([tag])))}
          />
          {sections.length > 1 && <LanguageIndex sections={sections} look="side" onPicked={jumpTo} />}
        </div>
      )}
      {multiple && !isIndexOpen && (
        <VarnelButton
          label={shelf.doneAction}
          size="large"
          onPressed={() => onPicked(choice.selected)}
          data-key="language-catalog-confirm"
        />
      )}
    </div>
  )
}

/** The chosen languages, each to be taken away; makes room while the keyboard is up. */
function LanguageSummary({ choice }: { choice: LanguageChoice }) {
  const text = useText(VarnelBookTagText)
  if (keyboardInset.value > 0) return null
  const labelOf = (tag: string) => {
    const option = choice.options.find((it) => it.localeTag === tag)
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
        <VarnelRemovableChip
          key={tag}
          label={labelOf(tag)}
          onRemove={() => choice.toggle(tag)}
          data-key={`language-summary-${tag}`}
        />
      ))}
    </div>
  )
}

interface LanguageIndexProps {
  readonly sections: readonly LanguageSection[]
  /** Beside the list, or large in its place. */
  readonly look: 'side' | 'grid'
  readonly onPicked: (letter: string) => void
}

/** The first letters, to jump to. */
const LanguageIndex = ({ sections, look, onPicked }: LanguageIndexProps) => (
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
