import { backendMessageOr } from '../../../net/backend-api-error'
import { VarnelReaderText } from '../../../text/groups/reader/reader-text'
import { useText } from '../../../text/use-text'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import { isDenial } from '../../session/reader-access'
import type { ReaderController } from '../../session/reader-controller'
import { ReaderEmptyStage } from './empty-stage'
import { ReaderMessage } from './reader-message'
import { ReaderTextStage } from './text-stage'
import { ReaderTranslationWaitStage } from './translation-wait-stage'

interface ReaderStageProps {
  readonly controller: ReaderController
}

/** The chapter, or what there is to say in its place. */
export function ReaderStage({ controller }: ReaderStageProps) {
  const { core, panels, trial, turns } = controller
  if (trial.isLockedLanding.value) return null
  // While something is on its way, the body shows the skeleton of a page.
  if (!core.failure.value && (core.isLoading.value || controller.hasText.value)) {
    return <ReaderTextStage controller={controller} />
  }
  const isScroll = panels.readingOptions.value.pageTurn === 'scroll'
  return (
    <ReaderEmptyStage
      onToggleChrome={panels.toggleChrome}
      turns={isScroll ? null : { onPreviousPage: turns.previous, onNextPage: turns.next }}
      direction={
        VarnelTypographyLocale.directionOfTag(core.chapter.value?.locale) ??
        VarnelTypographyState.locale.value.direction
      }
    >
      <EmptyContent controller={controller} />
    </ReaderEmptyStage>
  )
}

function EmptyContent({ controller }: ReaderStageProps) {
  const text = useText(VarnelReaderText)
  const { core, opening, translations } = controller
  const failure = core.failure.value
  if (failure) {
    const retry = { label: text.retry, onPress: () => void opening.reopen() }
    return (
      <ReaderMessage message={backendMessageOr(failure, text.loadFailed)} action={isDenial(failure) ? null : retry} />
    )
  }
  const chapter = core.chapter.value
  const isBusy = translations.isBusy.value
  const trouble = translations.failure.value
  const said = trouble && backendMessageOr(trouble, text.loadFailed)
  const isProjecting = translations.isProjecting.value
  const hasFailed = chapter?.isTranslationFailed
  const isUnavailable = chapter?.isTranslationUnavailable
  const offersSource = translations.canSwitchSource.value && (isProjecting || hasFailed || isUnavailable)
  const source = offersSource ? { label: text.readSource, onPress: () => void translations.readSource() } : null
  if (isProjecting) {
    const isStopped = translations.isStopped.value
    return (
      <ReaderTranslationWaitStage
        languageLabel={translations.targetLanguageLabel}
        message={said ?? (isStopped ? text.projectingStopped : null)}
        action={isStopped ? { label: text.refreshTranslation, onPress: () => void translations.askAgain() } : null}
        secondary={source}
        isBusy={isBusy}
      />
    )
  }
  const state = hasFailed ? text.translationFailed : isUnavailable ? text.translationUnavailable : text.textEmpty
  return <ReaderMessage message={said ?? state} secondary={source} isBusy={isBusy} />
}
