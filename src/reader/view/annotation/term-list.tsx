import type { ReaderTermItem, ReaderTermListResponse } from '../../../api/reader/reader-term-api'
import { VarnelFormatText } from '../../../text/format-text'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { VarnelReaderText } from '../../../text/groups/reader/reader-text'
import { useText } from '../../../text/use-text'
import { LazyList } from '../../../ui/lists/lazy-list'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import styles from './notes.module.css'
import { WaitingNotes } from './waiting-notes'

interface ReaderTermListProps {
  /** Null before they are known. */
  readonly terms: ReaderTermListResponse | null
  readonly isLoading: boolean
  readonly hasFailed: boolean
  readonly onRetry: () => void
}

/** The names and terms up to the present chapter. */
export function ReaderTermList({ terms: answer, isLoading, hasFailed, onRetry }: ReaderTermListProps) {
  const text = useText(VarnelReaderAnnotationText)
  const { retry } = useText(VarnelReaderText)
  if (isLoading && !answer) return <WaitingNotes />
  const terms = answer?.terms ?? []
  return (
    <>
      <p class={styles.small}>{text.termsScope}</p>
      {hasFailed && (
        <VarnelPageState compact title={text.termsLoadFailed} action={{ label: retry, onPress: onRetry }} />
      )}
      {!hasFailed && terms.length === 0 && <VarnelPageState compact drawing="quill" title={text.emptyTerms} />}
      <LazyList count={terms.length} row={(index) => <Term key={index} term={terms[index]!} />} />
    </>
  )
}

function Term({ term: { label, surfaces, targetText, notes } }: { readonly term: ReaderTermItem }) {
  const text = useText(VarnelReaderAnnotationText)
  const format = useText(VarnelFormatText)
  const otherForms = [...new Set(surfaces)].filter((surface) => surface !== label)
  return (
    <div class={styles.entry}>
      <p class={styles.title} dir="auto">
        {label}
      </p>
      {otherForms.length > 0 && (
        <p class={styles.small}>
          {format.labeledValue({ label: text.termForms, value: otherForms.join(format.listSeparator) })}
        </p>
      )}
      {targetText && targetText !== label && (
        <p class={styles.words}>{format.labeledValue({ label: text.termTranslation, value: targetText })}</p>
      )}
      {notes.map((note, index) => (
        <p key={index} class={styles.words} dir="auto">
          {note}
        </p>
      ))}
    </div>
  )
}
