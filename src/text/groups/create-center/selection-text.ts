import { fixed } from '../../placeholders'
import { counted, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Offering a finished book to our editors by mail. */
export class VarnelSelectionPageText extends texts('pages.createCenterSelection', {
  title: plain,
  back: plain,
  heroTitle: plain,
  point1: plain,
  point2: plain,
  point3: plain,
  emailTitle: plain,
  copy: plain,
  emailCopied: plain,
  emailCopiedForShare: plain,
  attachmentsTitle: plain,
  optional: plain,
  /** Not every browser hands on files of these kinds. */
  attachmentsByHand: plain,
  attachmentsHint: format(fixed('count', 5), 'size'),
  addFile: plain,
  addFileHint: plain,
  addMore: plain,
  fileCount: format('count', fixed('max', 5)),
  removeFile: plain,
  removeFileSemantic: format('name'),
  tooMany: format(fixed('count', 5)),
  tooLarge: format('size'),
  unsupported: plain,
  pickFailed: plain,
  contact: plain,
  contactWithFiles: counted('count'),
  mailSubject: plain,
  mailRecipientLine: format('email'),
  mailBody: plain,
  noMailApp: plain,
  shareFailed: plain,
}) {}
