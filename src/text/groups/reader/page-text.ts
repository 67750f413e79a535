import { compact } from '../../placeholders'
import { at, format, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** What a page says beside the chapter's own words, mostly to who has it read out. */
export class VarnelReaderPageText extends texts('reader', {
  chapterPage: at('settings.chapterPage', format('current', 'total')),
  chapterFinished: at('chapterEnd.finished'),
  comments: at('paragraphComment.bubbleSemanticLabel', plural(compact('count'))),
  footnote: at('annotation.footnoteBadgeSemanticLabel', format('marker')),
  note: at('annotation.noteLabel'),
  noteSource: at('annotation.termSourceLine', format('text')),
  term: at('annotation.termLabel'),
  highlight: at('highlight.sheetTitle'),
  explanation: at('explain.title'),
  link: at('typography.internalJumpDefault'),
}) {}
