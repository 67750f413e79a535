/*
 * Shows a book's cover, title, author and a line of facts, and for readers who don't own it, who
 * shared it. The ghost puts an invented book through the same component, so the placeholder
 * follows any change to the header's layout.
 */
import { PersonalLibraryBook } from '../../api/own-books/library-book'
import { languageLabel } from '../../common/own-books/language-label'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { useText } from '../../text/use-text'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import styles from './book-header.module.css'

interface BookHeaderProps {
  readonly book: PersonalLibraryBook
  readonly cover: Blob | null
}

export function BookHeader({ book, cover }: BookHeaderProps) {
  const text = useText(PersonalLibraryText)
  // The last entry is false unless the chapters' status is 'fallback'. Filtering removes it, and
  // empty words too, before joining, so no separator is left hanging.
  const facts = [
    book.format.toUpperCase(),
    languageLabel(book.sourceLocale),
    text.unitCount(book.unitCount),
    text.charCount({ count: book.totalDisplayChars }),
    book.chapterizationStatus === 'fallback' && text.chapterizationFallback,
  ]
  return (
    <header class={styles.header}>
      <VarnelBookCover image={cover} title={book.title} width={96} />
      <div class={styles.words}>
        <h2 class={styles.title} dir="auto" data-key="personal-library-book-title">
          {book.title}
        </h2>
        <p class={styles.author}>{book.authorName || text.unknownAuthor}</p>
        <p class={styles.facts}>{facts.filter(Boolean).join(' · ')}</p>
        {!book.isOwner && (
          <p class={styles.shared} data-key="personal-library-shared-by">
            {book.sharedBy ? text.shareReceivedFrom({ name: book.sharedBy }) : text.shareReceived}
          </p>
        )}
      </div>
    </header>
  )
}

/**
 * Built with the same function as a real book, from fields named with underscores, so it has to
 * satisfy whatever that function expects.
 */
const example = PersonalLibraryBook({
  role: 'owner',
  title: 'A book of some words',
  author_name: 'Somebody',
  format: 'epub',
  source_locale: 'en',
  unit_count: 12,
  total_display_chars: 120_000,
})

/**
 * Null stands for a cover that isn't there, so the ghost needs no image.
 */
export const BookHeaderGhost = () => (
  <VarnelGhost>
    <BookHeader book={example} cover={null} />
  </VarnelGhost>
)
