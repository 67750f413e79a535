import { VarnelSelectionText } from '../../../text/groups/components/selection-text'
import { VarnelReaderExplainText } from '../../../text/groups/reader/explain-text'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { VarnelReaderParagraphCommentText } from '../../../text/groups/reader/paragraph-comment-text'
import { VarnelReaderRetranslationText } from '../../../text/groups/reader/retranslation-text'
import { VarnelReaderSelectionMenuText } from '../../../text/groups/reader/selection-menu-text'
import { useText } from '../../../text/use-text'
import type { VarnelIconName } from '../../../ui/icons/varnel-icon'
import type { ReaderMenuAction, ReaderSelectionMenuActions } from './menu-actions'

export interface ToolbarEntry {
  readonly name: 'copy' | keyof ReaderSelectionMenuActions
  readonly icon: VarnelIconName
  readonly label: string
  readonly semanticLabel?: string
  /** Null for an entry out of reach. Is told where the entry stands. */
  readonly onTap: ((anchor: DOMRect) => void) | null
}

/** The menu's entries in their order. Each clears the selection before it does its work. */
export function useToolbarEntries(
  actions: ReaderSelectionMenuActions,
  copy: (() => void) | null,
  dismiss: () => void,
): readonly ToolbarEntry[] {
  const menu = useText(VarnelReaderSelectionMenuText)
  const { menuWrite } = useText(VarnelReaderParagraphCommentText)
  const entry = (
    name: ToolbarEntry['name'],
    icon: VarnelIconName,
    label: string,
    action: ReaderMenuAction | undefined,
    semanticLabel?: string,
  ): readonly ToolbarEntry[] => {
    if (!action) return []
    const { onTap } = action
    const tap = () => {
      dismiss()
      onTap?.()
    }
    return [{ name, icon, label, semanticLabel, onTap: onTap && tap }]
  }
  const { share } = actions
  const shareAt = (anchor: DOMRect) => {
    dismiss()
    share?.(anchor)
  }
  return [
    ...entry('comment', 'paragraphComment', menu.comment, actions.comment, menuWrite),
    ...entry('highlight', 'underline', useText(VarnelReaderHighlightText).menuHighlight, actions.highlight),
    ...(copy ? [{ name: 'copy', icon: 'copy', label: useText(VarnelSelectionText).copy, onTap: copy } as const] : []),
    ...entry('explain', 'sparkleOutline', useText(VarnelReaderExplainText).shortMenu, actions.explain),
    ...entry('retranslate', 'retranslate', useText(VarnelReaderRetranslationText).shortMenu, actions.retranslate),
    ...entry('note', 'noteEdit', menu.note, actions.note),
    ...(share ? [{ name: 'share', icon: 'share', label: menu.share, onTap: shareAt } as const] : []),
    ...entry('correction', 'correction', menu.correction, actions.correction),
    ...entry('report', 'flag', menu.report, actions.report),
  ]
}
