import { useMemo } from 'preact/hooks'
import { backendMessageOr } from '../../../net/backend-api-error'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { VarnelReaderText } from '../../../text/groups/reader/reader-text'
import { useText } from '../../../text/use-text'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import { ReaderIllustrationScope } from '../../engine/illustrations/illustration-block'
import type { OwnChapter } from '../../session/own-books/own-chapter'
import type { PersonalLibraryReaderController } from '../../session/own-books/personal-library-reader-controller'
import { ReaderChapterEnd } from '../chapter-end/chapter-end'
import { openExplainMark } from '../marks/explain-actions'
import { openHighlight } from '../marks/highlight-actions'
import { BookText, type BookTextLookups } from '../stage/book-text'
import { ReaderEmptyStage } from '../stage/empty-stage'
import { ReaderMessage } from '../stage/reader-message'
import { ownSelectionActions } from './own-selection-actions'

interface OwnBookStageProps {
  readonly controller: PersonalLibraryReaderController
}

/** The text of an own book, or why there is none. */
export function OwnBookStage({ controller }: OwnBookStageProps) {
  const { core, panels, turns } = controller
  const isEmptyBook = !core.isLoading.value && core.detail.value?.units.length === 0
  if (!core.failure.value && !isEmptyBook) return <OwnBookText controller={controller} />
  const isScroll = panels.readingOptions.value.pageTurn === 'scroll'
  return (
    <ReaderEmptyStage
      onToggleChrome={panels.toggleChrome}
      turns={isScroll || isEmptyBook ? null : { onPreviousPage: turns.previous, onNextPage: turns.next }}
      direction={
        VarnelTypographyLocale.directionOfTag(core.sourceLocale.value) ?? VarnelTypographyState.locale.value.direction
      }
    >
      <Trouble controller={controller} />
    </ReaderEmptyStage>
  )
}

function Trouble({ controller: { core, opening } }: OwnBookStageProps) {
  const text = useText(PersonalLibraryText)
  const { textEmpty } = useText(VarnelReaderText)
  const failure = core.failure.value
  if (!failure) return <ReaderMessage message={textEmpty} />
  const retry = { label: text.retry, onPress: opening.retry }
  return <ReaderMessage message={backendMessageOr(failure, text.loadFailed)} action={retry} />
}

/** What the body is given once and for all: it draws again only what reads a signal that changed. */
function lookupsOf(controller: PersonalLibraryReaderController): BookTextLookups {
  const { core, explain, search } = controller
  const of = core.pages.textShown
  return {
    annotationsFor: () => [],
    footnotesFor: (unitId) => of(unitId)?.footnotes ?? [],
    highlightMarksFor: search.marksFor,
    explainMarksFor: explain.marksFor,
    onExplainMark: (mark) => openExplainMark(explain, mark),
    onHighlightTap: (mark) => void openHighlight(controller, mark),
    selectionActions: (selection) => ownSelectionActions(controller, selection),
    reservesChapterEndBar: false,
  }
}

/** What else it is given while the readers of the book may talk. */
const circleLookupsOf = (controller: PersonalLibraryReaderController): Partial<BookTextLookups> => ({
  onParagraphComments: (badge) => controller.comments.openParagraph(badge),
  chapterEndFooter: (page) => {
    const chapter = controller.core.pages.find(page.chapterId)
    return chapter && <UnitEnd controller={controller} chapter={chapter} room={page.remainingHeight} />
  },
  reservesChapterEndBar: true,
})

interface UnitEndProps extends OwnBookStageProps {
  readonly chapter: OwnChapter
  readonly room: number
}

const UnitEnd = ({ controller: { comments, core }, chapter, room }: UnitEndProps) => (
  <ReaderChapterEnd
    title={chapter.title}
    session={comments.ofUnit(chapter)}
    onComments={(options) => comments.openUnit(chapter, options)}
    hasNext={core.directory.next(chapter.chapterId) !== null}
    room={room}
  />
)

function OwnBookText({ controller }: OwnBookStageProps) {
  const hasCircle = controller.comments.isOffered.value
  const lookups = useMemo(
    () => ({ ...lookupsOf(controller), ...(hasCircle && circleLookupsOf(controller)) }),
    [controller, hasCircle],
  )
  return (
    <ReaderIllustrationScope.Provider value={controller.core.pictureOf}>
      <BookText reader={controller} lookups={lookups} />
    </ReaderIllustrationScope.Provider>
  )
}
