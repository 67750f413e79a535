import { LanguageCatalogPicker } from '../../../common/language-picker/language-catalog-picker'
import { backendMessageOr } from '../../../net/backend-api-error'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { VarnelReaderLanguageText } from '../../../text/groups/reader/chrome-text'
import { VarnelReaderText } from '../../../text/groups/reader/reader-text'
import { useText } from '../../../text/use-text'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { type SheetContentProps, VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSpinner } from '../../../ui/states/varnel-spinner'
import type { ReaderController } from '../../session/reader-controller'
import { ReaderEditions } from '../../session/reader-editions'
import styles from '../sheets/reader-sheet.module.css'
import { EditionRow, type EditionsProps } from './edition-row'
import { EditionVersions } from './edition-versions'

export const ReaderEditionsSheet = {
  /** Lets the reader choose in which text to read on. */
  async show({ core, translations }: ReaderController): Promise<void> {
    const chapterId = core.chapter.peek()?.chapterId
    if (!chapterId) return
    const editions = new ReaderEditions(core, translations, chapterId)
    const Content = ({ close }: SheetContentProps<void>) => <EditionsSheet editions={editions} close={close} />
    await VarnelSheet.show(Content, { height: 578, controller: editions })
  },
}

type Wish = Parameters<ReaderEditions['choose']>[0]

function EditionsSheet({ editions, close }: EditionsProps) {
  const text = useText(VarnelReaderLanguageText)
  const { loadFailed } = useText(VarnelReaderText)
  const library = useText(PersonalLibraryText)
  const failure = editions.failure.value
  const isSource = editions.isSourceShown.value
  const choose = async (wish: Wish) => {
    if (await editions.choose(wish)) close()
  }
  return (
    <div class={styles.sheet} data-key="reader-editions-sheet">
      <VarnelSheetHeader title={text.semanticLabel} />
      {failure && (
        <p class={styles.error} role="alert">
          {backendMessageOr(failure, loadFailed)}
        </p>
      )}
      <div class={styles.content}>
        <VarnelSettingGroup>
          <EditionRow
            title={library.source}
            language={editions.nameOf(editions.sourceLocale)}
            isCurrent={isSource}
            onTap={editions.isBusy.value ? undefined : () => void choose({ isSource: true })}
            data-key="reader-edition-source"
          />
          {editions.hasPreferred.value && (
            <EditionRow
              title={library.languagePanelTitle}
              language={editions.nameOf(editions.preferredLocale)}
              isCurrent={!isSource && editions.requested === null}
              onTap={editions.isBusy.value ? undefined : () => void choose({})}
              data-key="reader-edition-preferred"
            />
          )}
        </VarnelSettingGroup>
        <Languages editions={editions} close={close} />
      </div>
    </div>
  )
}

function Languages({ editions, close }: EditionsProps) {
  const library = useText(PersonalLibraryText)
  const { loadFailed, retry } = useText(VarnelReaderText)
  const [ready, others] = [editions.readyLanguages.value, editions.otherLanguages.value]
  const failure = editions.languagesFailure.value
  const expanded = editions.expanded.value
  const isKnown = ready.length + others.length > 0
  if (failure && !isKnown) {
    const action = { label: retry, onPress: editions.loadLanguages }
    return <VarnelPageState compact title={backendMessageOr(failure, loadFailed)} action={action} />
  }
  if (!isKnown) return editions.areLanguagesLoading.value ? <VarnelSpinner size={24} /> : null
  const picked = others.find(({ locale }) => locale === expanded)
  const pick = async () => {
    const choice = await LanguageCatalogPicker.show({
      title: library.chooseLanguage,
      options: editions.options,
      initialSelection: expanded ? [expanded] : [],
      multiple: false,
    })
    const [locale] = choice ?? []
    if (locale && !editions.isClosed) editions.expand(locale)
  }
  return (
    <VarnelSettingGroup>
      {ready.map((language) => (
        <EditionVersions key={language.locale} editions={editions} language={language} close={close} />
      ))}
      {picked && <EditionVersions editions={editions} language={picked} close={close} />}
      <VarnelSettingRow
        title={library.chooseLanguage}
        enabled={!editions.isBusy.value}
        onTap={() => void pick()}
        data-key="reader-edition-choose-language"
      />
    </VarnelSettingGroup>
  )
}
