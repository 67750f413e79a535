/*
 * Builds the menu for a selection on a card from the trial's chapter. The selected spans become
 * one quote for sharing, while commenting needs a single paragraph and reporting concerns the
 * whole work.
 */
import { SafetyTargetType } from '../../../api/safety/safety-target'
import { openSafetyCallback } from '../../../common/safety/open-safety'
import { shareQuote } from '../../../common/share'
import { isGuest } from '../../../core/present-account'
import type { ReaderSelectionMenuActions } from '../../../reader/engine/selection/menu-actions'
import { ReaderTextSelection } from '../../../reader/engine/selection/text-selection'
import { readerParagraphAt } from '../../../reader/session/reader-place'
import type { HomeTrial } from '../trial/home-trial'
import type { HomeActions } from './home-actions'

/** What can be done with words that were selected on a card. */
export function trialSelectionActions(
  trial: HomeTrial,
  selection: ReaderTextSelection,
  actions: HomeActions,
): ReaderSelectionMenuActions {
  const { chapterId, spans } = selection
  const { workId, title } = trial.work
  const chapter = trial.chapterAt(chapterId)
  // Without the chapter there is no text to quote or comment on, so the menu gets no actions.
  if (!chapter) return {}
  // One line per span: "rain" in one paragraph and "fell" in the next give two lines. A paragraph
  // that isn't found counts as an empty line.
  const quote = spans
    .map(({ paragraphIndex, start, end }) => readerParagraphAt(chapter, paragraphIndex)?.body.slice(start, end) ?? '')
    .join('\n')
  // Nothing but white space, as when no paragraph was found, leaves sharing out.
  const share =
    quote.trim() === ''
      ? undefined
      : () => void shareQuote({ workId, chapterId, title, quote, kind: 'selection_quote' })
  // Guests can share but neither comment nor report.
  if (isGuest()) return { share }

  // Compared with null, since 0 is a good index.
  const index = ReaderTextSelection.singleParagraphIndex(selection)
  const paragraph = index === null ? undefined : readerParagraphAt(chapter, index)
  const openComments = () => {
    if (paragraph) void actions.openParagraphComments(trial, chapterId, paragraph)
  }
  const report = openSafetyCallback(SafetyTargetType.work, workId)
  return {
    comment: { onTap: paragraph?.paragraphId ? openComments : null },
    share,
    report: report && { onTap: report },
  }
}
