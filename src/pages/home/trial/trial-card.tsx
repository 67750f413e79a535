import { useComputed } from '@preact/signals'
import { useCallback, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import type { ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import { find } from '../../../core/registry'
import { localStorageService } from '../../../core/storage/local-storage-service'
import { textScale } from '../../../platform/screen'
import { ReaderBody } from '../../../reader/engine/body/reader-body'
import type { ReaderTextSelection } from '../../../reader/engine/selection/text-selection'
import type { ReaderExplainMark } from '../../../reader/engine/values/explain-mark'
import { ReaderAnnotationOptions } from '../../../reader/look/annotation-options'
import { appReaderProperties } from '../../../reader/look/reader-palette'
import { ReaderReadingOptions } from '../../../reader/look/reading-options'
import { readerReadingOptions } from '../../../reader/look/reading-options-storage'
import { perChapter } from '../../../reader/session/per-chapter'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { useText } from '../../../text/use-text'
import { Later } from '../../../ui/layout/later'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import type { FeedWorkItem } from '../feed/feed-item'
import { useSidewaysTurns } from '../feed/use-sideways-turns'
import type { HomeController } from '../home-controller'
import type { TrialWords } from '../words/home-words'
import type { HomeTrial } from './home-trial'
import styles from './trial-card.module.css'
import { TrialHeader } from './trial-header'
import { TrialProgress } from './trial-progress'

interface TrialCardProps {
  readonly item: FeedWorkItem
  readonly trial: HomeTrial
  readonly controller: HomeController
}

const noMarks: readonly ReaderExplainMark[] = []

/** What the body is given once and for all: it draws again only what reads a signal that changed. */
function lookupsOf(trial: HomeTrial, controller: HomeController) {
  const { chapterAt, pages } = trial
  const words = () => controller.tools.value?.actions.words.value?.of(trial)
  const ask = (question: (words: TrialWords) => unknown) =>
    controller.act(async (actions) => question((await actions.bringWords()).of(trial)))
  const marksOf = ({ chapterId }: ReaderChapterResponse) => {
    const marks = words()?.marksFor(chapterId) ?? noMarks
    // Always the same nothing: most pages needn't be drawn again once it is known.
    return marks.length > 0 ? marks : noMarks
  }
  return {
    annotationsFor: (chapterId: string) => chapterAt(chapterId)?.inlineAnnotations ?? [],
    footnotesFor: (chapterId: string) => chapterAt(chapterId)?.footnotes ?? [],
    termMarksFor: (chapterId: string) => chapterAt(chapterId)?.termMarks ?? [],
    explainMarksFor: perChapter(pages, marksOf, noMarks),
    onExplainMark: (mark: ReaderExplainMark) => ask((words) => words.onExplainMark(mark)),
    onTermOpen: (chapterId: string, mark: ReaderTermMark) => ask((words) => words.onTermOpen(chapterId, mark)),
    onTermClose: () => ask((words) => words.onTermClose()),
    termExplanation: (chapterId: string, mark: ReaderTermMark) => words()?.termExplanation(chapterId, mark),
    onTermFeedback: (chapterId: string, mark: ReaderTermMark) => ask((words) => words.onTermFeedback(chapterId, mark)),
    selectionActions: (selection: ReaderTextSelection) => words()?.selectionActions(selection) ?? {},
  }
}

/** Cards look the same for every reader, whose settings are for reading whole works; only the marks are their choice. */
function useLook(): ReaderReadingOptions {
  const { showTermMarks, showExplainMarks } = readerReadingOptions(find(localStorageService))
  return useMemo(
    () => ({ ...ReaderReadingOptions.defaults, showTermMarks, showExplainMarks }),
    [showTermMarks, showExplainMarks],
  )
}

const nothing = () => {}

/**
 * The opening of a work, to be read in place. Its header unfolds on the first page only. The text is laid out for the folded
 * one and just moved down below the other, so that nothing is laid out while a finger turns the first page.
 */
export function TrialCard({ item, trial, controller }: TrialCardProps) {
  const { pages } = trial
  const card = useRef<HTMLElement>(null)
  const text = useRef<HTMLDivElement>(null)
  const lookups = useMemo(() => lookupsOf(trial, controller), [trial, controller])
  const openComments = useCallback(
    (badge: ReaderParagraphCommentBadge) => {
      const chapterId = pages.chapter.peek()?.chapterId
      if (chapterId) controller.act((actions) => actions.openParagraphComments(trial, chapterId, badge))
    },
    [controller, trial, pages],
  )
  const look = useLook()
  const tools = controller.tools.value
  const isUnseen = useComputed(() => controller.feed.current.value?.key !== item.key)
  const { inset } = trial.header.room.value
  const direction = VarnelTypographyLocale.directionOfTag(pages.chapter.value?.locale ?? trial.work.metadataLocale)

  useLayoutEffect(() => {
    const measure = () => {
      const { clientWidth, clientHeight } = text.current!
      const room = { width: clientWidth - 40, pageHeight: clientHeight - 48, textScale: textScale.peek() }
      controller.trials.textRoom = room
      trial.header.fit(room)
    }
    // All cards are alike: only the first one has to be laid out at once to know.
    const { textRoom } = controller.trials
    if (textRoom) trial.header.fit(textRoom)
    else measure()
    const observer = new ResizeObserver(measure)
    observer.observe(text.current!)
    return () => observer.disconnect()
  }, [trial, controller])

  useLayoutEffect(() => {
    const element = card.current!
    const fold = () => {
      const unfolded = inset === 0 ? 0 : Math.max(0, 1 - pages.pager.seenIndex)
      for (const part of element.querySelectorAll<HTMLElement>('[data-unfolds]')) {
        part.style.setProperty('--unfolded', String(unfolded))
      }
    }
    fold()
    const stop = pages.pager.index.subscribe(fold)
    element.addEventListener('scroll', fold, true)
    return () => {
      stop()
      element.removeEventListener('scroll', fold, true)
    }
  }, [pages, inset])

  useSidewaysTurns(card, pages.pager, { direction, onPreviousPage: trial.previous, onNextPage: trial.next })

  return (
    <article ref={card} class={styles.card} style={appReaderProperties} data-key={`home-trial:${trial.work.workId}`}>
      <TrialHeader item={item} trial={trial} controller={controller} />
      <div class={styles.moving} style={{ '--inset': `${inset}px` }} data-unfolds>
        <TrialProgress trial={trial} />
        <div ref={text} class={styles.text}>
          <Later isSeen={!isUnseen.value && controller.isInFront()}>
            <ReaderBody
              {...lookups}
              pager={pages.pager}
              selection={pages.selection}
              pageCount={trial.pageCount.value}
              pageAt={pages.pageAt}
              isUnseen={isUnseen}
              readingOptions={look}
              annotationOptions={ReaderAnnotationOptions.defaults}
              readingDirection={direction}
              reservesChapterEndBar={false}
              onMetrics={trial.layOutFor}
              onPageChanged={pages.changePage}
              onPreviousPage={trial.previous}
              onNextPage={trial.next}
              onToggleChrome={nothing}
              onParagraphComments={openComments}
            />
          </Later>
        </div>
        <TextState trial={trial} />
        {trial.isAtEnd.value && tools && (
          <tools.parts.TrialEnd trial={trial} onContinue={() => controller.continueReading(item, trial)} />
        )}
      </div>
    </article>
  )
}

/** Why there is no text, over its place. */
function TextState({ trial }: Pick<TrialCardProps, 'trial'>) {
  const text = useText(VarnelHomeTrialText)
  const lack = trial.lacksText.value
  if (!trial.hasFailed.value && !lack) return null
  return (
    <div class={styles.state} dir={VarnelTypographyState.locale.value.direction}>
      {trial.hasFailed.value ? (
        <VarnelPageState
          compact
          title={text.loadFailed}
          action={{ label: text.retry, onPress: () => void trial.ensure(), 'data-key': 'home-trial-retry' }}
        />
      ) : (
        <VarnelPageState compact title={lack === 'projecting' ? text.projecting : text.textEmpty} />
      )}
    </div>
  )
}
