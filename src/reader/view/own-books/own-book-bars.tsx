import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import type { PersonalLibraryReaderController } from '../../session/own-books/personal-library-reader-controller'
import type { ReaderPanel } from '../../session/reader-panels'
import { BookBars } from '../book-bars'
import { PersonalLibraryDirectorySheet } from './personal-library-directory-sheet'

interface OwnBookBarsProps {
  readonly controller: PersonalLibraryReaderController
}

const panels: readonly ReaderPanel[] = ['directory', 'settings', 'appearance']

/** The bars over the text of an own book, with what their buttons do. */
export function OwnBookBars({ controller }: OwnBookBarsProps) {
  const { core } = controller
  const { directionOfTag } = VarnelTypographyLocale
  const chapter = core.chapter.value
  return (
    <BookBars
      reader={controller}
      title={core.detail.value?.book.title ?? ''}
      titleDirection={directionOfTag(core.sourceLocale.value)}
      chapterTitle={chapter?.title ?? ''}
      chapterDirection={directionOfTag(chapter?.locale)}
      panels={panels}
      showDirectory={() => PersonalLibraryDirectorySheet.show(controller)}
      pageActions={null}
    />
  )
}
