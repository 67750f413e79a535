import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import { SafetyTargetType } from '../../../api/safety/safety-target'
import { openCorrectionFeedback } from '../../../common/correction-feedback'
import { openSafetyCallback } from '../../../common/safety/open-safety'
import { shareQuote } from '../../../common/share'
import { isGuest } from '../../../core/present-account'
import type { ReaderSelectionMenuActions } from '../../../reader/engine/selection/menu-actions'
import { ReaderTextSelection } from '../../../reader/engine/selection/text-selection'
import type { ExplainedText } from '../../../reader/session/explain/explained-text'
import { readerParagraphAt } from '../../../reader/session/reader-place'
import type { ReaderRetranslationTarget } from '../../../reader/session/reader-retranslation'
import {
  readerRetranslationRangeOf,
  readerShowsTranslation,
} from '../../../reader/session/retranslation/retranslated-chapter'
import { explainActionOf } from '../../../reader/view/marks/explain-actions'
import { ReaderRetranslationSheet } from '../../../reader/view/retranslation/retranslation-sheet'
import type { HomeTrial } from '../trial/home-trial'
import type { HomeWords } from './home-words'

/** What can be done with words that were selected on a card. */
export function trialSelectionActions(
  trial: HomeTrial,
  selection: ReaderTextSelection,
  text: ExplainedText,
  { actions, retranslations }: HomeWords,
): ReaderSelectionMenuActions {
  const { chapterId, spans } = selection
  const { workId, title } = trial.work
  const chapter = trial.chapterAt(chapterId)
  if (!chapter) return {}
  const quote = spans
    .map(({ paragraphIndex, start, end }) => readerParagraphAt(chapter, paragraphIndex)?.body.slice(start, end) ?? '')
    .join('\n')
  const share =
    quote.trim() === '' ? undefined : () => void shareQuote({ workId, chapterId, title, quote, kind: 'other' })
  const isTranslation =
    chapter.projectionStatus === 'ready' && readerShowsTranslation(chapter) && retranslations.choices.isOffered.value
  if (isGuest()) return { share, retranslate: isTranslation ? { onTap: null } : undefined }

  const index = ReaderTextSelection.singleParagraphIndex(selection)
  const paragraph = index === null ? undefined : readerParagraphAt(chapter, index)
  const openComments = () => {
    if (paragraph) void actions.openParagraphComments(trial, chapterId, paragraph)
  }
  const received = trial.receivedChapter(chapterId)
  const target = paragraph && retranslationTargetOf(received, selection, paragraph.body)
  const correct = (quote: string) =>
    openCorrectionFeedback({ workTitle: title, chapterTitle: received?.title ?? '', quote, isTranslation })
  const retranslate = () => {
    const onReloadChapter = () => text.reload(chapterId)
    const options = { session: retranslations, onReloadChapter, onCorrection: correct, canAdopt: false }
    if (target) void ReaderRetranslationSheet.show(target, options)
  }
  const report = openSafetyCallback(SafetyTargetType.work, workId)
  return {
    comment: { onTap: paragraph?.paragraphId ? openComments : null },
    explain: text.isOfferedIn(chapterId) ? { onTap: paragraph ? explainActionOf(text, selection) : null } : undefined,
    retranslate: isTranslation ? { onTap: target ? retranslate : null } : undefined,
    share,
    correction: share && { onTap: () => correct(quote) },
    report: report && { onTap: report },
  }
}

/** Null where the card doesn't show the whole paragraph: only that can be translated anew. */
function retranslationTargetOf(
  received: ReaderChapterResponse | null,
  { spans }: ReaderTextSelection,
  words: string,
): ReaderRetranslationTarget | null {
  if (!received) return null
  const range = readerRetranslationRangeOf(received, spans, 1)
  if (!range?.locale || readerParagraphAt(received, range.paragraphStart)?.body.trim() !== words) return null
  const { projectionId, translationCandidateId } = received
  return { range: { ...range, preview: { projectionId, translationCandidateId } }, chosen: null, texts: [words] }
}
