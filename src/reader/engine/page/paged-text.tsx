import type { TargetedMouseEvent } from 'preact'
import { useMemo, useRef, useState } from 'preact/hooks'
import type { ReaderFootnote, ReaderInlineAnnotation, ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import type { ReaderExplainMark } from '../values/explain-mark'
import type { ReaderHighlightMark } from '../values/highlight-mark'
import type { ReaderTextPage } from '../values/text-page'
import type { OpenNote, OpenNoteCard, ReaderNote } from './open-note'
import type { ReaderPageActions } from './page-actions'
import { PageContent } from './page-content'
import { readerPageItems } from './page-items'
import styles from './paged-text.module.css'
import { seenSpan } from './seen-span'
import { ByParagraph } from './slice-marks'
import { tapAnswer } from './tap-answer'

/** The lists are those of the whole chapter: the page finds out what of them lies on its words. */
export interface ReaderPagedTextProps extends ReaderPageActions {
  readonly page: ReaderTextPage
  readonly annotations: readonly ReaderInlineAnnotation[]
  readonly footnotes: readonly ReaderFootnote[]
  readonly highlights?: readonly ReaderHighlightMark[]
  readonly termMarks?: readonly ReaderTermMark[]
  readonly explainMarks?: readonly ReaderExplainMark[]
  /** Indexes of paragraphs whose text is another translation that the reader chose. */
  readonly retranslatedParagraphs?: ReadonlySet<number>
  /** By paragraph id, where comments were added since the page was laid out. */
  readonly commentCounts?: ReadonlyMap<string, number>
}

interface ShownNote extends OpenNote {
  readonly page: ReaderTextPage
  readonly Card: typeof OpenNoteCard
}

const none: readonly never[] = []
const useByParagraph = <T extends { readonly paragraphIndex: number }>(all: readonly T[] = none) =>
  useMemo(() => new ByParagraph(all), [all])

const keepButtonsFromPage = (event: Event) => {
  if ((event.target as Element).closest('button')) event.stopPropagation()
}

/** One laid-out page: its text with all marks, and the card of the note that was tapped. */
export function ReaderPagedText(props: ReaderPagedTextProps) {
  const { page, onEndnote } = props
  const { layoutSpec, chapterId } = page
  const root = useRef<HTMLDivElement>(null)
  const [open, setOpen] = useState<ShownNote | null>(null)
  const marks = {
    annotations: useByParagraph(props.annotations),
    footnotes: useByParagraph(props.footnotes),
    highlights: useByParagraph(props.highlights),
    terms: useByParagraph(props.termMarks),
    explains: useByParagraph(props.explainMarks),
  }
  const items = useMemo(() => readerPageItems(page), [page])

  const showNote = async (note: ReaderNote, anchor: DOMRect) => {
    const isElsewhere = note.kind === 'footnote' && note.footnote.isEndnote && onEndnote
    if (isElsewhere) return onEndnote(chapterId, note.footnote)
    const seen = seenSpan(root.current!)
    const { x, y } = root.current!.getBoundingClientRect()
    const { OpenNoteCard: Card } = await import('./open-note')
    // Over a slow line it comes late: who has turned or scrolled on meanwhile wants it no more.
    const now = root.current?.getBoundingClientRect()
    if (now?.x === x && now.y === y) setOpen({ note, anchor, seen, page, Card })
  }

  // The one listener for all words of the page, before the badges among them. A tap that is not meant for a marked word
  // goes on to the pages, which turn by it.
  const tap = (event: TargetedMouseEvent<HTMLDivElement>) => {
    const answer = tapAnswer(event, { ...props, chapterId, layoutSpec, showNote })
    if (!answer) return
    event.stopPropagation()
    answer()
  }

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: each mark has a button for keys and screen readers.
    // biome-ignore lint/a11y/noStaticElementInteractions: the words are text first, and read out as such.
    <div
      ref={root}
      class={styles.page}
      dir={layoutSpec.textDirection}
      lang={layoutSpec.style.locale}
      onClickCapture={tap}
      onClick={keepButtonsFromPage}
      data-chapter={chapterId}
    >
      {items.map(({ key, gap, content }) => {
        const isRetranslated =
          content.kind === 'paragraph' && props.retranslatedParagraphs?.has(content.paragraph.paragraphIndex)
        return (
          <div key={key} class={styles.item} style={{ marginBlockStart: `${gap}px` }} data-key={key}>
            {isRetranslated && <span class={styles.retranslation} data-key="reader-retranslation-mark" />}
            <PageContent content={content} marks={marks} page={props} showNote={showNote} />
          </div>
        )
      })}
      {open?.page === page && <open.Card open={open} page={page} actions={props} onDismiss={() => setOpen(null)} />}
    </div>
  )
}
