import type { TranslationLocale } from '../../../api/works/reader-work-api'
import { isGuest } from '../../../core/present-account'
import { backendMessageOr } from '../../../net/backend-api-error'
import { VarnelRootText } from '../../../text/groups/app/root-text'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { VarnelReaderText } from '../../../text/groups/reader/reader-text'
import { useText } from '../../../text/use-text'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelSpinner } from '../../../ui/states/varnel-spinner'
import styles from '../sheets/reader-sheet.module.css'
import { EditionRow, type EditionsProps } from './edition-row'

interface EditionVersionsProps extends EditionsProps {
  readonly language: TranslationLocale
}

/** A language, and below it once it is tapped the chapter's translations into it. */
export function EditionVersions({ editions, language, close }: EditionVersionsProps) {
  const { locale } = language
  const isExpanded = editions.expanded.value === locale
  return (
    <>
      <VarnelSettingRow
        title={editions.nameOf(locale)}
        trailing={
          <VarnelIcon name="chevronRight" size={16} quarterTurns={isExpanded ? 3 : 1} color="var(--text-tertiary)" />
        }
        enabled={!editions.isBusy.value}
        onTap={() => editions.toggle(locale)}
        data-key={`reader-edition-language-${locale}`}
      />
      {isExpanded && <Versions editions={editions} language={language} close={close} />}
    </>
  )
}

function Versions({ editions, language: { locale, allowBody }, close }: EditionVersionsProps) {
  const library = useText(PersonalLibraryText)
  const { loadFailed } = useText(VarnelReaderText)
  const { serviceUnavailable } = useText(VarnelRootText)
  const name = editions.nameOf(locale)
  const versions = editions.versions.value
  const failure = editions.versionsFailure.value
  const choose = async (candidateId?: string) => {
    if (await editions.choose({ locale, candidateId })) close()
  }
  if (!versions) {
    return (
      <div class={styles.message}>{failure ? backendMessageOr(failure, loadFailed) : <VarnelSpinner size={24} />}</div>
    )
  }
  if (versions.length === 0) {
    return (
      <VarnelSettingRow
        title={allowBody ? library.translateTo({ language: name }) : serviceUnavailable}
        enabled={allowBody && !editions.isBusy.value}
        onTap={() => void choose()}
        data-key="reader-edition-translate"
      />
    )
  }
  const title = library.translated({ language: name })
  const isFree = !editions.isBusy.value
  return (
    <>
      {isGuest() && (
        <EditionRow
          title={title}
          isCurrent={false}
          onTap={isFree ? () => void choose() : undefined}
          data-key="reader-edition-default"
        />
      )}
      {versions.map((version) => (
        <EditionRow
          key={version.candidateId}
          title={`${title} · ${version.candidateNo}`}
          isCurrent={editions.isShown(version)}
          onTap={isFree && !isGuest() ? () => void choose(version.candidateId) : undefined}
          data-key={`reader-edition-${version.candidateId}`}
        />
      ))}
    </>
  )
}
