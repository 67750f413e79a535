import type { ReaderFootnote } from '../../api/reader/chapter/text-marks'
import { VarnelReaderAnnotationText } from '../../text/groups/reader/annotation-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { ReaderFootnoteCard } from '../engine/cards/footnote-card'
import { ReaderPalette } from '../look/reader-palette'
import type { ReaderController } from '../session/reader-controller'
import styles from './endnotes.module.css'

const orderOf = ({ endnoteOrder, footnoteNo }: ReaderFootnote) => endnoteOrder ?? footnoteNo

/** Shows the notes that stand at the end of a chapter, or the one that was asked for, with the way back to the text. */
export async function showReaderEndnotes(controller: ReaderController, chapterId: string, only?: ReaderFootnote) {
  const { core, links, panels } = controller
  const all = core.pages.find(chapterId)?.footnotes.filter(({ isEndnote }) => isEndnote) ?? []
  const notes = all.toSorted((a, b) => orderOf(a) - orderOf(b) || a.footnoteNo - b.footnoteNo)
  if (notes.length === 0) return
  const palette = ReaderPalette.properties(ReaderPalette.of(panels.readingOptions.peek()))
  const chosen = await VarnelSheet.show<ReaderFootnote>(
    ({ close }) => <Endnotes notes={only ? [only] : notes} palette={palette} onReturn={close} />,
    { height: '65dvh' },
  )
  if (chosen) await links.goToNote(chapterId, chosen)
}

interface EndnotesProps {
  readonly notes: readonly ReaderFootnote[]
  readonly palette: Readonly<Record<string, string>>
  readonly onReturn: (note: ReaderFootnote) => void
}

function Endnotes({ notes, palette, onReturn }: EndnotesProps) {
  const text = useText(VarnelReaderAnnotationText)
  return (
    <>
      <VarnelSheetHeader title={text.endnotes} />
      <ol class={styles.notes} style={palette} data-key="reader-chapter-endnotes-list">
        {notes.map((note) => (
          <li key={note.footnoteNo} data-key={`reader-endnote-${note.footnoteNo}`}>
            <ReaderFootnoteCard footnote={note} />
            <VarnelButton
              label={text.returnToNoteReference}
              variant="plain"
              size="small"
              onPressed={() => onReturn(note)}
              data-key={`reader-endnote-return-${note.footnoteNo}`}
            />
          </li>
        ))}
      </ol>
    </>
  )
}
