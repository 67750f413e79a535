import type { ReaderMeasuredCard } from './measured-paragraphs'
import type { ReaderPageBreaks, ReaderPageBuilder } from './page-builder'

/** Puts a paragraph's cards below it, each whole, and those that no longer fit on the next page. */
export function* placeReaderCards(
  page: ReaderPageBuilder,
  paragraphIndex: number,
  cards: readonly ReaderMeasuredCard[],
): ReaderPageBreaks {
  for (const { note, height } of cards) {
    if (!page.isEmpty && height > page.roomFor(paragraphIndex)) {
      page.commit()
      yield 'page'
    }
    page.addCard(note, paragraphIndex, height)
  }
}
