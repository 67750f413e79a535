import { BookDetailArguments } from '../../common/route-arguments/works-routes'
import { shareWork } from '../../common/share'
import { navigator } from '../../navigation/navigator'
import { VarnelReaderText } from '../../text/groups/reader/reader-text'
import { useText } from '../../text/use-text'
import { VarnelTypographyLocale } from '../../ui/type/typography-locale'
import type { ReaderController } from '../session/reader-controller'
import { isTrialChapter } from '../session/reader-directory'
import type { ReaderPanel } from '../session/reader-panels'
import { BookBars } from './book-bars'
import { showReaderDirectory } from './directory/directory-panel'
import { ReaderEditionsSheet } from './editions/editions-sheet'
import { ReaderMiniActions } from './marks/mini-actions'
import { showBookSearch } from './search/show-book-search'

interface ReaderBarsProps {
  readonly controller: ReaderController
}

const panels: readonly ReaderPanel[] = ['directory', 'annotation', 'settings', 'appearance']

/** The bars over the text of a work, with what their buttons do. */
export function ReaderBars({ controller }: ReaderBarsProps) {
  const text = useText(VarnelReaderText)
  const { bookmarks, comments, core, trial } = controller
  const [work, chapter] = [core.work.value, core.chapter.value]
  const title = work?.title ?? chapter?.title ?? ''
  const { directionOfTag } = VarnelTypographyLocale
  return (
    <BookBars
      reader={controller}
      title={title}
      titleDirection={directionOfTag(work ? work.metadataLocale : chapter?.locale)}
      chapterTitle={chapter && chapter.title !== title ? chapter.title : ''}
      chapterDirection={directionOfTag(chapter?.locale)}
      notice={trial.boundaryLabel(text)}
      onLanguage={chapter ? () => void ReaderEditionsSheet.show(controller) : undefined}
      onShare={work ? () => void shareWork(work) : undefined}
      panels={panels}
      showDirectory={() => showDirectory(controller)}
      pageActions={
        <ReaderMiniActions
          onComments={isTrialChapter(chapter) ? undefined : () => comments.openChapter()}
          bookmarks={bookmarks}
        />
      }
    />
  )
}

function showDirectory(controller: ReaderController): Promise<void> {
  const { core, turns, translations } = controller
  const work = core.work.peek()
  return showReaderDirectory({
    chapters: core.directory.chapters.peek(),
    displayNumbers: core.directory.displayNumbers.peek(),
    currentChapterId: core.chapter.peek()?.chapterId ?? null,
    title: work?.title ?? '',
    titleDirection: VarnelTypographyLocale.directionOfTag(work?.metadataLocale),
    coverUrl: work?.coverUrl?.trim() || null,
    showsPrintedPages: translations.isReadingOriginal.peek(),
    onSelectChapter: (chapterId) => void turns.openChapter(chapterId),
    onSelectSpot: (spot) => void turns.openSpot(spot),
    onSearchWork: work ? () => showBookSearch(controller) : undefined,
    onOpenWork: () =>
      void navigator.push('/book-detail', new BookDetailArguments(core.workId, false, work ?? undefined)),
  })
}
