import { choice } from '../../choice'
import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Highlights and the notes on them. */
export class VarnelReaderHighlightText extends texts('reader.highlight', {
  menuHighlight: plain,
  notesTab: plain,
  colorLabel: plain,
  colorName: choice({
    yellow: 'colorYellow',
    green: 'colorGreen',
    blue: 'colorBlue',
    pink: 'colorPink',
    purple: 'colorPurple',
  }),
  chapterNo: format('no'),
  notePlaceholder: plain,
  saveNote: plain,
  created: plain,
  copy: plain,
  copied: plain,
  share: plain,
  shareText: format('quote', 'work'),
  delete: plain,
  deleted: plain,
  deleteFailed: plain,
  saveFailed: plain,
  updateFailed: plain,
  pending: plain,
  orphaned: plain,
  notesEmpty: plain,
  notesLoadFailed: plain,
  retry: plain,
}) {}
