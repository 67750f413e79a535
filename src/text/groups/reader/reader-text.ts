import { choice } from '../../choice'
import { format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** The reader's page itself: what it shows in place of a chapter, and over it. */
export class VarnelReaderText extends texts('reader', {
  accessDenied: plain,
  accessRecheck: plain,
  backSemanticLabel: plain,
  shareSemanticLabel: plain,
  loadFailed: plain,
  retry: plain,
  textEmpty: plain,
  readSource: plain,
  refreshTranslation: plain,
  projectingStopped: plain,
  translationFailed: plain,
  translationUnavailable: plain,
  translationStatus: choice(['translating', 'ready', 'stopped', 'failed']),
  trialCharacters: format('value'),
  trialChapters: plural('value'),
}) {}

/** Shown while a chapter is being translated. */
export class VarnelReaderTranslationWaitText extends texts('reader.translationWait', {
  editionEyebrow: format('language'),
  waitingTitle: format('language'),
  waitingSubtitle: plain,
}) {}
