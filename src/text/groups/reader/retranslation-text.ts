import { format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** Another translation of a passage, made to the reader's wish. */
export class VarnelReaderRetranslationText extends texts('reader.retranslation', {
  title: plain,
  shortMenu: plain,
  styleLabel: plain,
  stylesFailed: plain,
  instructionPlaceholder: plain,
  truncated: plural('count'),
  remaining: plural('count'),
  dailyLimitReached: plain,
  submit: plain,
  generating: plain,
  slow: plain,
  checkAgain: plain,
  failed: plain,
  unknown: plain,
  unavailable: plain,
  retranslateAgain: plain,
  retry: plain,
  reloadChapter: plain,
  round: format('round'),
  current: plain,
  newTranslation: plain,
  adopt: plain,
  adopted: plain,
  discard: plain,
  restore: plain,
  correctionPrompt: plain,
  actionFailed: plain,
}) {}
