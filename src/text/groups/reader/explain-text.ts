import { choice } from '../../choice'
import { plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** The AI's explanation of a passage or a term. */
export class VarnelReaderExplainText extends texts('reader.explain', {
  shortMenu: plain,
  view: plain,
  notice: plain,
  slow: plain,
  unavailable: plain,
  retry: plain,
  contentChanged: plain,
  reloadChapter: plain,
  dailyLimit: plural('count'),
  remaining: plural('count'),
  tooLong: plain,
  close: plain,
  copy: plain,
  copied: plain,
  helpful: plain,
  problem: plain,
  problemTitle: plain,
  reason: choice({
    wrong: 'reasonWrong',
    irrelevant: 'reasonIrrelevant',
    spoiler: 'reasonSpoiler',
    other: 'reasonOther',
  }),
  notePlaceholder: plain,
  submit: plain,
  thanks: plain,
  feedbackFailed: plain,
  delete: plain,
  deleteConfirmTitle: plain,
  deleteConfirmMessage: plain,
  deleteConfirmAction: plain,
  deleteCancel: plain,
  deleted: plain,
  deleteFailed: plain,
}) {}
