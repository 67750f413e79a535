import type { ReaderHighlight } from '../../api/reader/highlight'
import { VarnelFormat } from '../../text/format'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import {
  highlightSource,
  personalHighlightSource,
  VarnelNotesHighlightsPageText,
} from '../../text/groups/profile/notes-highlights-text'
import { VarnelReaderHighlightText } from '../../text/groups/reader/highlight-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelSupportedLanguage } from '../language/supported-language'
import { VarnelLanguageChip } from '../language/varnel-language-chip'
import { VarnelListCard } from '../layout/varnel-list-card'
import { VarnelQuoteCard } from '../layout/varnel-quote-card'
import styles from './notes-highlights-row.module.css'

export interface NotesHighlightsRowProps {
  readonly highlight: ReaderHighlight
  readonly onTap?: () => void
}

/** A passage that the reader marked, what they noted on it, and where it stands. */
export function NotesHighlightsRow({ highlight, onTap }: NotesHighlightsRowProps) {
  const text = useText(VarnelNotesHighlightsPageText)
  const libraryText = useText(PersonalLibraryText)
  const highlightText = useText(VarnelReaderHighlightText)
  const { selectedText, noteBody, createdAt } = highlight
  const language = VarnelSupportedLanguage.fromLocale(highlight.sourceLocale)
  const source = highlight.personalBookId
    ? personalHighlightSource(text, libraryText, highlight)
    : highlightSource(text, highlight)
  const lost = highlight.anchorStatus === 'orphaned' ? highlightText.orphaned : null
  const status = highlight.available ? lost : text.unavailable
  return (
    <VarnelListCard semanticLabel={VarnelSemantics.list([selectedText, noteBody.trim(), source])} onTap={onTap}>
      <VarnelQuoteCard quote={selectedText} />
      {noteBody.trim() && <p class={styles.note}>{noteBody}</p>}
      {status && <p class={styles.status}>{status}</p>}
      <div class={styles.footer}>
        {language && <VarnelLanguageChip language={language} />}
        <span class={styles.source}>{source}</span>
        {createdAt && <span class={styles.time}>{VarnelFormat.relativeTime(createdAt)}</span>}
      </div>
    </VarnelListCard>
  )
}
