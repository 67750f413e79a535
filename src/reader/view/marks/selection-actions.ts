import { SafetyTargetType } from '../../../api/safety/safety-target'
import { type GuestGateScene, promptSignIn } from '../../../common/guest/guest-gate'
import { openSafetyCallback } from '../../../common/safety/open-safety'
import { isGuest } from '../../../core/present-account'
import type { ReaderMenuAction, ReaderSelectionMenuActions } from '../../engine/selection/menu-actions'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { ReaderController } from '../../session/reader-controller'
import { ReaderRetranslationSheet } from '../retranslation/retranslation-sheet'
import { explainActionOf } from './explain-actions'
import { highlightSelection, noteOnSelection } from './highlight-actions'

/** Guests see what readers with an account can do, and are invited to sign in for it. */
const forAccount = (scene: GuestGateScene, act: (() => void) | null): ReaderMenuAction => ({
  onTap: act && (() => (isGuest() ? void promptSignIn(scene) : act())),
})

/** What can be done with selected words of the open work. */
export function readerSelectionActions(
  controller: ReaderController,
  selection: ReaderTextSelection,
): ReaderSelectionMenuActions {
  const { comments, core, explain, highlights, retranslation } = controller
  const { chapterId } = selection
  const words = highlights.textOf(selection)
  const hasWords = words.trim() !== ''
  const badge = comments.badgeOf(selection)
  const explainWords = explainActionOf(explain, selection)
  const report = isGuest() ? undefined : openSafetyCallback(SafetyTargetType.work, core.workId)
  return {
    comment: isGuest() ? undefined : { onTap: badge && (() => comments.openParagraph(badge)) },
    highlight: forAccount('notes', hasWords ? () => void highlightSelection(controller, selection) : null),
    explain: explain.isOfferedIn(chapterId) ? forAccount('explain', explainWords) : undefined,
    retranslate: retranslation.isOfferedIn(chapterId)
      ? forAccount('retranslate', retranslateActionOf(controller, selection))
      : undefined,
    note: forAccount('notes', hasWords ? () => void noteOnSelection(controller, selection) : null),
    share: hasWords ? () => void highlights.share(chapterId, words, 'other') : undefined,
    correction:
      hasWords && !isGuest()
        ? { onTap: () => highlights.correct(chapterId, words, { isTranslation: retranslation.isOfferedIn(chapterId) }) }
        : undefined,
    report: report && { onTap: report },
  }
}

/** What "retranslate" does for selected words; null where there is nothing to translate. */
function retranslateActionOf(
  { highlights, retranslation }: ReaderController,
  selection: ReaderTextSelection,
): (() => void) | null {
  const target = retranslation.targetOf(selection)
  if (!target) return null
  const { session, reload } = retranslation
  const onReloadChapter = () => void reload(target.range)
  const onCorrection = (words: string) => highlights.correct(selection.chapterId, words, { isTranslation: true })
  return () => void ReaderRetranslationSheet.show(target, { session, onReloadChapter, onCorrection })
}
