import type { ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import { openSignIn } from '../../../common/guest/guest-gate'
import { isGuest } from '../../../core/present-account'
import type { ExplainedText } from '../../session/explain/explained-text'
import { ReaderTermExplanation, ReaderTermSignIn } from '../explain/term-explanation'
import { ReaderTermFeedbackSheet } from './term-feedback-sheet'

/** What the card of a term in the text can do. */
export const readerTermActions = (text: ExplainedText) => ({
  onTermOpen: text.openTerm,
  onTermClose: text.session.close,
  termExplanation: (chapterId: string, mark: ReaderTermMark) => {
    const mode = text.termModeOf(chapterId, mark)
    if (mode === 'none') return undefined
    return mode === 'login' ? <ReaderTermSignIn /> : <ReaderTermExplanation session={text.session} />
  },
  onTermFeedback: (chapterId: string, mark: ReaderTermMark) => {
    if (isGuest()) return openSignIn()
    void ReaderTermFeedbackSheet.show(text.feedbackTargetOf(chapterId, mark))
  },
})
