import type { ComponentChildren, VNode } from 'preact'
import { useRef } from 'preact/hooks'
import { navigator } from '../../navigation/navigator'
import type { TextDirection } from '../look/text-style'
import type { BookReader } from '../session/book-reader'
import type { ReaderPanel } from '../session/reader-panels'
import { ReaderChrome } from './chrome/reader-chrome'
import { readerPageLabel } from './page-label'
import { ReaderProgressBar } from './progress/progress-bar'

interface BookBarsProps {
  readonly reader: BookReader
  readonly title: string
  readonly titleDirection?: TextDirection
  /** The chapter in view; the page in it is added here. */
  readonly chapterTitle: string
  readonly chapterDirection?: TextDirection
  /** Said in the place of the chapter. */
  readonly notice?: string | null
  readonly onLanguage?: () => void
  readonly onShare?: () => void
  readonly panels: readonly ReaderPanel[]
  readonly notesLabel?: string
  /** Ends when the table of contents has closed. */
  readonly showDirectory: () => Promise<void>
  readonly pageActions: ComponentChildren
}

/** The bars over the text of any book. */
export function BookBars({ reader, chapterTitle, chapterDirection, notice = null, ...props }: BookBarsProps) {
  const { panels } = reader
  const isVisible = panels.isChromeVisible.value
  // Nothing here is drawn again with each page that is turned, unless it shows.
  const pageLabel = isVisible && !panels.readingOptions.value.pinChapterPage ? readerPageLabel(reader) : null
  const select = async (panel: ReaderPanel) => {
    const wasOpen = panels.panel.peek() === panel
    panels.toggle(panel)
    if (panel !== 'directory' || wasOpen) return
    await props.showDirectory()
    panels.close()
  }
  return (
    <ReaderChrome
      visible={isVisible}
      onToggle={panels.toggleChrome}
      title={props.title}
      titleDirection={props.titleDirection}
      subtitle={notice ?? [chapterTitle, pageLabel].filter(Boolean).join(' · ')}
      subtitleDirection={notice === null ? chapterDirection : undefined}
      activePanel={panels.panel.value}
      onBack={() => navigator.pop()}
      onLanguage={props.onLanguage}
      onShare={props.onShare}
      panels={props.panels}
      notesLabel={props.notesLabel}
      onPanelSelected={(panel) => void select(panel)}
      miniActions={reader.showsPageActions.value && props.pageActions}
      progressBar={reader.showsProgressBar.value && <Progress reader={reader} />}
    />
  )
}

/** Drawn apart, since it changes with each page; while the bars are hidden it stays as it was last seen. */
function Progress({ reader: { bar, core, turns, panels } }: Pick<BookBarsProps, 'reader'>) {
  const seen = useRef<VNode | null>(null)
  if (seen.current && !panels.isChromeVisible.value) return seen.current
  seen.current = (
    <ReaderProgressBar
      direction={bar.direction.value}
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
