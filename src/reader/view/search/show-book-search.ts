import type { ReadonlySignal } from '@preact/signals'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import type { BookReader } from '../../session/book-reader'
import type { ReaderSearch } from '../../session/reader-search'
import { ReaderSearchSheet } from './search-sheet'

type SearchedReader = BookReader & { readonly search: ReaderSearch }

/** Lets the reader find words. Returns a function that goes there and keeps the way back. */
export async function showBookSearch(
  { bar, core, panels, search }: SearchedReader,
  closeWhen?: ReadonlySignal<boolean>,
): Promise<(() => void) | undefined> {
  search.prepare()
  const found = await ReaderSearchSheet.show({
    session: search.session,
    chapterNumbers: core.directory.displayNumbers.peek(),
    direction: VarnelTypographyLocale.directionOfTag(core.chapter.peek()?.locale),
    closeWhen,
  })
  if (!found) return
  return () => {
    bar.rememberPlace()
    if (panels.isChromeVisible.peek()) panels.toggleChrome()
    void search.jumpTo(found)
  }
}
