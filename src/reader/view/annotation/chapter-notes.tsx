import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import { readerFootnoteBadgeLabel } from '../../engine/page/footnote-badge-size'
import type { ReaderController } from '../../session/reader-controller'
import styles from './notes.module.css'

interface ReaderChapterNotesProps {
  readonly controller: ReaderController
}

/** The chapter's notes on the world behind its words, and its footnotes, which lead to where they belong. */
export function ReaderChapterNotes({ controller: { core, panels, bar, links } }: ReaderChapterNotesProps) {
  const text = useText(VarnelReaderAnnotationText)
  const chapter = core.chapter.value
  if (!chapter?.inlineAnnotations.length && !chapter?.footnotes.length) {
    return <VarnelPageState compact drawing="quill" title={text.emptyCulture} />
  }
  const openFootnote = (footnote: ReaderFootnote) => {
    panels.close()
    bar.rememberPlace()
    void links.goToNote(chapter.chapterId, footnote)
  }
  return (
    <>
      <CultureNotes chapter={chapter} />
      <Footnotes chapter={chapter} onOpen={openFootnote} />
    </>
  )
}

interface NotesProps {
  readonly chapter: ReaderChapterResponse
}

function CultureNotes({ chapter: { inlineAnnotations, locale } }: NotesProps) {
  const { noteSource } = useText(VarnelReaderPageText)
  const direction = VarnelTypographyLocale.directionOfTag(locale)
  return inlineAnnotations.map((note, index) => {
    const source = note.sourceCounterpart
    return (
      <div key={index} class={styles.entry}>
        <p class={styles.title} dir={direction}>
          {note.label}
        </p>
        {source && <p class={styles.small}>{noteSource({ text: source })}</p>}
        {note.summary && (
          <p class={styles.words} dir={direction}>
            {note.summary}
          </p>
        )}
      </div>
    )
  })
}

interface FootnotesProps extends NotesProps {
  readonly onOpen: (footnote: ReaderFootnote) => void
}

const Footnotes = ({ chapter: { footnotes, locale }, onOpen }: FootnotesProps) => (
  <div data-key="reader-footnote-list">
    {footnotes.map((footnote) => (
      <VarnelPressable
        key={footnote.footnoteNo}
        class={styles.entry}
        pressedScale={1}
        onTap={() => onOpen(footnote)}
        data-key={`reader-footnote-item-${footnote.footnoteNo}`}
      >
        <span class={styles.marker}>{readerFootnoteBadgeLabel(footnote.displayMarker)}</span>
        <span class={styles.footnote} dir={VarnelTypographyLocale.directionOfTag(footnote.locale ?? locale)}>
          {footnote.body}
        </span>
      </VarnelPressable>
    ))}
  </div>
)
