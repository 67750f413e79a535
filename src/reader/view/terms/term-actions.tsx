import type { ReaderTermMark } from '../../../api/reader/chapter/term-mark'
import { openSignIn } from '../../../common/guest/guest-gate'
import { isGuest } from '../../../core/present-account'
import type { ReaderPageActions } from '../../engine/page/page-actions'
import type { ReaderController } from '../../session/reader-controller'
import { ReaderTermExplanation, ReaderTermSignIn } from '../explain/term-explanation'
import { ReaderTermFeedbackSheet } from './term-feedback-sheet'

type TermActions = Pick<ReaderPageActions, 'onTermOpen' | 'onTermClose' | 'termExplanation' | 'onTermFeedback'>

/** What the card of a term in the text can do. */
export const readerTermActions = ({ core, explain }: ReaderController): TermActions => ({
  onTermOpen: explain.openTerm,
  onTermClose: explain.session.close,
  termExplanation: (chapterId, mark) => {
    const mode = explain.termModeOf(chapterId, mark)
    if (mode === 'none') return undefined
    return mode === 'login' ? <ReaderTermSignIn /> : <ReaderTermExplanation session={explain.session} />
  },
  onTermFeedback: (chapterId: string, mark: ReaderTermMark) => {
    if (isGuest()) return openSignIn()
    const chapter = core.pages.find(chapterId)
    const about = { locale: chapter?.locale ?? null, mode: chapter && explain.modeOf(chapter) }
    const explanation = explain.ofTerm(chapterId, mark)?.explanation ?? null
    void ReaderTermFeedbackSheet.show({ workId: core.workId, chapterId, mark, explanation, ...about })
  },
})
