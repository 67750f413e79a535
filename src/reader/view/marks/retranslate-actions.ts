import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { ReaderController } from '../../session/reader-controller'
import { ReaderRetranslationSheet } from '../retranslation/retranslation-sheet'

type Controller = Pick<ReaderController, 'retranslation'>

/** What "retranslate" does for selected words; null where there is nothing to translate. */
export function retranslateActionOf(
  { retranslation }: Controller,
  selection: ReaderTextSelection,
): (() => void) | null {
  const target = retranslation.targetOf(selection)
  if (!target) return null
  const { session, reload } = retranslation
  return () => void ReaderRetranslationSheet.show(target, { session, onReloadChapter: () => void reload(target.range) })
}
