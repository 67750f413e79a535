import type { VarnelNotesHighlightsPageText } from './notes-highlights-text'

interface ExportedHighlight {
  readonly workId: string
  readonly workTitle: string
  readonly chapterTitle: string
  readonly chapterNo: number
  readonly selectedText: string
  readonly noteBody: string
  /** Empty for a highlight in a work. */
  readonly personalBookId: string
}

const owner = ({ personalBookId, workId }: ExportedHighlight) =>
  personalBookId ? `personal|${personalBookId}` : workId

function bookHeading(text: VarnelNotesHighlightsPageText, highlight: ExportedHighlight): string {
  const work = highlight.workTitle.trim()
  if (!highlight.personalBookId) return work || highlight.workId
  return work ? text.exportPersonalWork({ work }) : text.personalBook
}

function chapterHeading(text: VarnelNotesHighlightsPageText, { chapterTitle, chapterNo }: ExportedHighlight): string {
  return chapterTitle.trim() || (chapterNo >= 1 ? text.bookmarkChapter({ no: chapterNo }) : '')
}

/** What a reader takes along: their highlights and notes, as text that other apps can read. */
export function highlightsMarkdown(
  text: VarnelNotesHighlightsPageText,
  highlights: readonly ExportedHighlight[],
  { isCut = false } = {},
): string {
  const parts = highlights.flatMap((highlight, index) => {
    const isNewBook = index === 0 || owner(highlight) !== owner(highlights[index - 1]!)
    const chapter = chapterHeading(text, highlight)
    const note = highlight.noteBody.trim()
    return [
      isNewBook ? `\n## ${bookHeading(text, highlight)}\n` : '',
      chapter ? `\n### ${chapter}\n\n` : '\n',
      ...highlight.selectedText.split('\n').map((line) => `> ${line}\n`),
      note ? `\n${text.exportNoteLabel}: ${note}\n` : '',
    ]
  })
  const cut = isCut ? `\n${text.exportCut({ count: highlights.length })}\n` : ''
  return [`# ${text.exportHeading}\n`, cut, ...parts].join('')
}
