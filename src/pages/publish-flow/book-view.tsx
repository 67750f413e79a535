import { useState } from 'preact/hooks'
import type { AuthorImportChapter } from '../../api/publishing/author-import'
import { InlineError } from '../../common/authoring/inline-error'
import { SectionHeader } from '../../common/authoring/section-header'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import styles from './book-view.module.css'
import type { ImportedBook } from './imported-book'
import page from './publish-flow-page.module.css'

const rowsAtFirst = 6

interface Props {
  readonly book: ImportedBook
}

/** A book file: to be chosen, on its way, or taken apart into chapters that can be left out. */
export function BookView({ book }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  if (book.isLoading.value) {
    return (
      <div class={`${page.card} ${styles.parsing}`} role="status">
        <VarnelSpinner size={20} />
        <span>{text.bookParsing}</span>
        {book.fileName.value && <span class={page.quiet}>{book.fileName.value}</span>}
      </div>
    )
  }
  if (book.isReady.value) {
    return (
      <>
        <FileCard book={book} />
        <Chapters book={book} />
      </>
    )
  }
  return (
    <div class={page.card}>
      <div>
        <h2 class={styles.title}>{text.bookPickTitle}</h2>
        <p class={styles.words}>{text.bookPickBody}</p>
      </div>
      <InlineError error={book.error.value} data-key="publish-flow-book-error" />
      <div>
        <VarnelButton
          label={text.bookPickAction}
          variant="bordered"
          leadingIcon="plus"
          onPressed={() => void book.pick()}
          data-key="publish-flow-book-pick"
        />
      </div>
    </div>
  )
}

function FileCard({ book }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const session = book.session.value!
  const language = book.languageLabel.value
  const counts = { chapters: book.chapters.value.length, words: book.wordCount.value }
  return (
    <div class={page.card}>
      <div class={styles.parsed}>
        <VarnelIcon name="check" size={16} color="currentColor" />
        <span class={page.grow}>{text.bookParsed({ format: session.format.toUpperCase() })}</span>
        <VarnelButton
          label={text.bookRepick}
          variant="plain"
          size="small"
          onPressed={() => void book.pick()}
          data-key="publish-flow-book-repick"
        />
      </div>
      <div>
        <p class={styles.file} dir="auto">
          {book.fileName.value ?? session.originalFileName}
        </p>
        <p class={page.quiet}>
          {language ? text.bookMetaWithLanguage({ language, ...counts }) : text.bookMeta(counts)}
        </p>
      </div>
      <p class={page.note}>{text.bookTrimHint}</p>
      <InlineError error={book.error.value} />
    </div>
  )
}

function Chapters({ book }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const [isUnfolded, setUnfolded] = useState(false)
  const chapters = book.chapters.value
  const shown = isUnfolded ? chapters : chapters.slice(0, rowsAtFirst)
  const counts = { selected: book.selected.value.length, total: chapters.length }
  return (
    <section class={page.section}>
      <SectionHeader title={text.bookChaptersTitle(counts)} />
      <div class={styles.chapters}>
        {shown.map((chapter) => (
          <ChapterRow key={chapter.chapterDraftId} book={book} chapter={chapter} />
        ))}
        {chapters.length > rowsAtFirst && (
          <VarnelPressable
            class={styles.more}
            aria-expanded={isUnfolded}
            onTap={() => setUnfolded(!isUnfolded)}
            data-key="publish-flow-book-more"
          >
            {isUnfolded ? text.tagsCollapse : text.bookChaptersMore({ count: chapters.length - rowsAtFirst })}
          </VarnelPressable>
        )}
      </div>
    </section>
  )
}

function ChapterRow({ book, chapter }: Props & { readonly chapter: AuthorImportChapter }) {
  const text = useText(VarnelPublishFlowPageText)
  const { chapterDraftId, displayCount } = chapter
  const isLeftOut = book.excluded.has(chapterDraftId)
  const title = chapter.title.trim() || text.publishUntitled
  return (
    <VarnelPressable
      class={styles.chapter}
      aria-label={title}
      aria-pressed={!isLeftOut}
      onTap={() => book.toggle(chapterDraftId)}
      data-key={`publish-flow-book-chapter-${chapterDraftId}`}
    >
      <span class={page.grow}>
        <span class={styles.name}>{title}</span>
        <span class={page.quiet}>{isLeftOut ? text.bookChapterExcluded : text.wordCount(displayCount)}</span>
      </span>
      <VarnelIcon name="check" size={20} color={isLeftOut ? 'var(--border-strong)' : 'var(--accent)'} />
    </VarnelPressable>
  )
}
