import type { VNode } from 'preact'
import { useRef } from 'preact/hooks'
import { BookDetailArguments } from '../../common/route-arguments/works-routes'
import { shareWork } from '../../common/share'
import { navigator } from '../../navigation/navigator'
import { VarnelReaderText } from '../../text/groups/reader/reader-text'
import { useText } from '../../text/use-text'
import { VarnelTypographyLocale } from '../../ui/type/typography-locale'
import type { ReaderController } from '../session/reader-controller'
import type { ReaderPanel } from '../session/reader-panels'
import { ReaderChrome } from './chrome/reader-chrome'
import { showReaderDirectory } from './directory/directory-panel'
import { ReaderEditionsSheet } from './editions/editions-sheet'
import { ReaderMiniActions } from './marks/mini-actions'
import { readerPageLabel } from './page-label'
import { ReaderProgressBar } from './progress/progress-bar'
import { ReaderSearchSheet } from './search/search-sheet'

interface ReaderBarsProps {
  readonly controller: ReaderController
}

const panels: readonly ReaderPanel[] = ['directory', 'annotation', 'settings', 'appearance']

/** The bars over the text, with what their buttons do. */
export function ReaderBars({ controller }: ReaderBarsProps) {
  const text = useText(VarnelReaderText)
  const { core, trial, panels: state } = controller
  const [work, chapter] = [core.work.value, core.chapter.value]
  const title = work?.title ?? chapter?.title ?? ''
  const trialLabel = trial.boundaryLabel(text)
  const isVisible = state.isChromeVisible.value
  // Nothing here is drawn again with each page that is turned, unless it shows.
  const pageLabel = isVisible && !state.readingOptions.value.pinChapterPage ? readerPageLabel(controller) : null
  const place = [chapter?.title === title ? '' : chapter?.title, pageLabel].filter(Boolean).join(' · ')
  const { directionOfTag } = VarnelTypographyLocale
  return (
    <ReaderChrome
      visible={isVisible}
      onToggle={state.toggleChrome}
      title={title}
      titleDirection={directionOfTag(work ? work.metadataLocale : chapter?.locale)}
      subtitle={trialLabel ?? place}
      subtitleDirection={trialLabel === null ? directionOfTag(chapter?.locale) : undefined}
      activePanel={state.panel.value}
      onBack={() => navigator.pop()}
      onLanguage={chapter ? () => void ReaderEditionsSheet.show(controller) : undefined}
      onShare={work ? () => void shareWork(work) : undefined}
      panels={panels}
      onPanelSelected={(panel) => void select(controller, panel)}
      miniActions={controller.showsPageActions.value && <ReaderMiniActions controller={controller} />}
      progressBar={controller.showsProgressBar.value && <Progress controller={controller} />}
    />
  )
}

/** Drawn apart, since it changes with each page; while the bars are hidden it stays as it was last seen. */
function Progress({ controller }: ReaderBarsProps) {
  const { bar, core, turns, panels } = controller
  const seen = useRef<VNode | null>(null)
  if (seen.current && !panels.isChromeVisible.value) return seen.current
  seen.current = (
    <ReaderProgressBar
      chapterCount={core.directory.chapters.value.length}
      chapterAt={bar.chapterAt}
      currentChapterIndex={bar.chapterIndex.value}
      progressRatio={bar.ratio.value}
      maxDraggableChapterIndex={bar.lastReachable.value}
      boundaryKind={bar.boundaryKind.value}
      onJump={(ratio) => void bar.jumpTo(ratio)}
      onPreviousChapter={turns.hasPreviousChapter ? turns.openPreviousChapter : undefined}
      onNextChapter={turns.hasNextChapter ? turns.openNextChapter : undefined}
      onReturn={bar.canReturn.value ? bar.return : undefined}
    />
  )
  return seen.current
}

async function select(controller: ReaderController, panel: ReaderPanel) {
  const { panels } = controller
  const wasOpen = panels.panel.peek() === panel
  panels.toggle(panel)
  if (panel !== 'directory' || wasOpen) return
  await showDirectory(controller)
  panels.close()
}

function showDirectory(controller: ReaderController): Promise<void> {
  const { core, turns, translations } = controller
  const work = core.work.peek()
  return showReaderDirectory({
    chapters: core.directory.chapters.peek(),
    currentChapterId: core.chapter.peek()?.chapterId ?? null,
    title: work?.title ?? '',
    titleDirection: VarnelTypographyLocale.directionOfTag(work?.metadataLocale),
    coverUrl: work?.coverUrl?.trim() || null,
    showsPrintedPages: translations.isReadingOriginal.peek(),
    onSelectChapter: (chapterId) => void turns.openChapter(chapterId),
    onSelectSpot: (spot) => void turns.openSpot(spot),
    onSearchWork: work ? () => showSearch(controller) : undefined,
    onOpenWork: () => void navigator.push('/book-detail', new BookDetailArguments(core.workId)),
  })
}

/** Lets the reader find words. Returns a function that goes there and keeps the way back. */
async function showSearch({ bar, core, panels, search }: ReaderController): Promise<(() => void) | undefined> {
  search.prepare()
  const found = await ReaderSearchSheet.show({
    session: search.session,
    chapterNumbers: core.directory.displayNumbers.peek(),
    direction: VarnelTypographyLocale.directionOfTag(core.chapter.peek()?.locale),
  })
  if (!found) return
  return () => {
    bar.rememberPlace()
    if (panels.isChromeVisible.peek()) panels.toggleChrome()
    void search.jumpTo(found)
  }
}
