import { developerLog } from '../../core/developer-log'
import { ClipboardFailure, copyText, pasteText } from '../../platform/clipboard'

export interface SelectionAction {
  readonly name: 'cut' | 'copy' | 'paste' | 'selectAll'
  readonly act: () => void
}

/** What can be done now with the text at this place, in the order in which a menu shows it. */
export function selectionActions(target: HTMLElement, within: HTMLElement): readonly SelectionAction[] {
  const field = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : null
  return field ? fieldActions(field) : textActions(within)
}

function fieldActions(field: HTMLInputElement | HTMLTextAreaElement): readonly SelectionAction[] {
  const selected = field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0)
  const copy = () => copyText(selected)
  // The browser's own editing commands keep what they do in the field's history, so that it can be undone.
  const cut = () => copy().then(() => document.execCommand('delete'))
  const paste = () => pasteText().then((text) => document.execCommand('insertText', false, text))
  return [
    ...(selected ? [action('cut', cut), action('copy', copy)] : []),
    action('paste', paste),
    ...(selected.length < field.value.length ? [action('selectAll', () => field.select())] : []),
  ]
}

function textActions(element: HTMLElement): readonly SelectionAction[] {
  const selection = getSelection()!
  const selected = selection.toString()
  const isWhole = selected.length >= element.textContent.length
  return [
    ...(selected ? [action('copy', () => copyText(selected))] : []),
    ...(isWhole ? [] : [action('selectAll', () => selection.selectAllChildren(element))]),
  ]
}

const action = (name: SelectionAction['name'], run: () => unknown): SelectionAction => ({
  name,
  act: async () => {
    try {
      await run()
    } catch (thrown) {
      if (!(thrown instanceof ClipboardFailure)) throw thrown
      developerLog('SelectionMenu', `"${name}" was refused`, thrown)
    }
  },
})
