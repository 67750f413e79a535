import type { ReaderSelectionMenuActions } from '../../engine/selection/menu-actions'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { PersonalLibraryReaderController } from '../../session/own-books/personal-library-reader-controller'
import { explainActionOf } from '../marks/explain-actions'
import { highlightSelection, noteOnSelection } from '../marks/highlight-actions'

/** What can be done with selected words of an own book. */
export function ownSelectionActions(
  controller: PersonalLibraryReaderController,
  selection: ReaderTextSelection,
): ReaderSelectionMenuActions {
  const { comments, explain, highlights } = controller
  const canMark = highlights.isOfferedIn(selection.chapterId)
  const hasWords = highlights.textOf(selection).trim() !== ''
  const mark = (act: typeof highlightSelection) =>
    canMark ? { onTap: hasWords ? () => void act(controller, selection) : null } : undefined
  const badge = comments.badgeOf(selection)
  return {
    comment: comments.isOffered.value
      ? { onTap: badge && (() => comments.openParagraph(badge, selection)) }
      : undefined,
    highlight: mark(highlightSelection),
    explain: explain.isOffered.value ? { onTap: explainActionOf(explain, selection) } : undefined,
    note: mark(noteOnSelection),
  }
}
