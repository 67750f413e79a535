import { languageLabel } from '../../../common/own-books/language-label'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { useText } from '../../../text/use-text'
import type { OwnEdition } from '../../session/own-books/own-texts'
import type { OwnEditionOption } from '../../session/own-books/own-translations'
import { ReaderSettingOptionRow } from '../controls/setting-controls'

interface PersonalLibraryLanguagePanelProps {
  readonly options: readonly OwnEditionOption[]
  /** In which the book is read now. */
  readonly edition: OwnEdition
  readonly onSelect: (edition: OwnEdition) => void
}

/** The texts that a book can be read in: the original, and its translations. */
export function PersonalLibraryLanguagePanel({ options, edition, onSelect }: PersonalLibraryLanguagePanelProps) {
  const text = useText(PersonalLibraryText)
  return options.map((option) => {
    const { view, locale, translatedUnits } = option
    return (
      <ReaderSettingOptionRow
        key={locale}
        label={locale ? text.translated({ language: languageLabel(locale) }) : text.source}
        hint={locale ? text.readableUnits(translatedUnits) : undefined}
        isSelected={edition.view === view && edition.locale === locale}
        onTap={() => onSelect({ view, locale })}
        data-key={`personal-library-view-${locale ?? 'source'}`}
      />
    )
  })
}
