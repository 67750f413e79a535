import { navigator } from '../navigation/navigator'
import { VarnelFeedbackPageText } from '../text/groups/profile/feedback-text'
import { textNow } from '../text/use-text'
import { FeedbackArgs } from './route-arguments/settings-routes'

interface WrongPassage {
  readonly workTitle: string
  /** May be empty. */
  readonly chapterTitle: string
  readonly quote: string
  readonly isTranslation: boolean
}

/** Lets the reader write to us about words that read wrong; the message begins with where they stand. */
export function openCorrectionFeedback({ workTitle, chapterTitle, quote, isTranslation }: WrongPassage): void {
  const message = textNow(VarnelFeedbackPageText).correctionHeader(workTitle, chapterTitle, quote)
  void navigator.push('/profile/feedback', new FeedbackArgs(isTranslation ? 'translation' : 'content', message))
}
