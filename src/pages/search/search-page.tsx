import { BookTagSelection } from '../../api/explore/book-tag-selection'
import { BookTagFilterButton } from '../../common/book-tags/book-tag-filter-button'
import { BookTagLabels } from '../../common/book-tags/book-tag-labels'
import { navigator } from '../../navigation/navigator'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelRootText } from '../../text/groups/app/root-text'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { VarnelSearchPageText } from '../../text/groups/search/search-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelRemovableChip } from '../../ui/controls/varnel-removable-chip'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import { HomeSearchController, searchResultTabs } from './home-search-controller'
import styles from './search-page.module.css'
import { SearchResultView } from './search-result-view'
import { SearchSuggestView } from './search-suggest-view'

type Props = PageProps<HomeSearchController>

function SearchPage({ controller }: Props) {
  const text = useText(VarnelSearchPageText)
  const tab = controller.resultTab.value
  const hasSubmitted = controller.hasSubmitted.value
  const showsWorks = !hasSubmitted || tab === 'overview' || tab === 'books'
  return (
    <div class={styles.page}>
      <header class={styles.head}>
        <SearchBarRow controller={controller} />
        {hasSubmitted && (
          <VarnelTabs
            look="segmented"
            items={searchResultTabs.map(text.resultTab)}
            index={searchResultTabs.indexOf(tab)}
            onChanged={(index) => {
              controller.resultTab.value = searchResultTabs[index]!
            }}
          />
        )}
        {showsWorks && <SearchBookTagBar controller={controller} />}
      </header>
      <main class={styles.body} key={hasSubmitted ? tab : 'suggestions'}>
        <div class={styles.column}>
          {!hasSubmitted && <SearchSuggestView controller={controller} />}
          {hasSubmitted && (showsWorks ? <SearchResultView controller={controller} /> : <NotAvailable />)}
        </div>
      </main>
    </div>
  )
}

function SearchBarRow({ controller }: Props) {
  const text = useText(VarnelSearchPageText)
  const { input } = controller
  return (
    <search class={styles.bar}>
      <VarnelInput
        text={input}
        hint={text.hint}
        textInputAction="search"
        onSubmitted={(query) => controller.submit(query)}
        leading={<VarnelIcon name="search" size={18} color="var(--text-tertiary)" />}
        trailing={
          input.value.trim() && (
            <VarnelPressable
              class={styles.clear}
              roomy
              onTap={controller.clearInput}
              aria-label={text.clearInputSemanticLabel}
              data-key="search-clear"
            >
              <VarnelIcon name="close" size={18} color="var(--text-tertiary)" />
            </VarnelPressable>
          )
        }
        data-key="search-input"
      />
      <VarnelButton label={text.cancel} variant="plain" size="small" onPressed={() => void navigator.back()} />
    </search>
  )
}

/** What narrows the works, each with a way to take it back. */
function SearchBookTagBar({ controller }: Props) {
  const text = useText(VarnelBookTagText)
  const { fieldSourceLanguage } = useText(PersonalLibraryText)
  const [bookTags, languages] = [controller.bookTags.value, controller.languages.value]
  const count = BookTagSelection.count(bookTags) + languages.size
  return (
    <div class={styles.filters} data-key="search-book-tag-bar">
      <BookTagFilterButton count={count} onTap={() => void controller.openFilter()} data-key="search-book-tag-filter" />
      {BookTagLabels.entries(bookTags, text).map(({ axis, key, label }) => (
        <VarnelRemovableChip
          key={`${axis}.${key}`}
          label={label}
          onRemove={() => controller.removeBookTag(axis, key)}
          data-key={`search-book-tag-${axis}-${key}`}
        />
      ))}
      {[...languages].map(([code, label]) => (
        <VarnelRemovableChip
          key={code}
          label={label}
          semanticLabel={`${fieldSourceLanguage} ${label}`}
          onRemove={() => controller.removeLanguage(code)}
          data-key={`search-language-chip-${code}`}
        />
      ))}
      {count > 1 && <VarnelTag label={text.reset} onTap={controller.clearFilters} data-key="search-book-tag-clear" />}
    </div>
  )
}

const NotAvailable = () => <VarnelPageState drawing="lamp" title={useText(VarnelRootText).serviceUnavailable} />

export default pageModule({ page: SearchPage, controller: () => new HomeSearchController() })
