import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { VarnelShelfPageText } from '../../../text/groups/shelf/shelf-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import styles from './manage-bar.module.css'
import type { ShelfManager } from './shelf-manager'

/** Stands below the boards while books are being chosen. */
export function ManageBar({ manager }: { readonly manager: ShelfManager }) {
  const text = useText(VarnelShelfPageText)
  const count = manager.chosen.value.length
  const isRemoving = manager.isRemoving.value
  return (
    <footer class={styles.bar}>
      <span class={styles.count} role="status">
        {count > 0 ? text.manageSelectedCount(count) : text.manageEmptySelection}
      </span>
      <VarnelButton
        label={text.manageRemove}
        variant="danger"
        size="small"
        loading={isRemoving}
        onPressed={count > 0 || isRemoving ? () => void confirmRemoval(manager) : undefined}
        data-key="shelf-manage-remove"
      />
    </footer>
  )
}

async function confirmRemoval(manager: ShelfManager): Promise<void> {
  const text = textNow(VarnelShelfPageText)
  const { cancel } = textNow(PersonalLibraryText)
  const isSure = await VarnelSheet.confirm({
    title: text.manageConfirmTitle(manager.chosen.peek().length),
    message: text.manageConfirmMessage,
    confirmLabel: text.manageRemove,
    cancelLabel: cancel,
    danger: true,
  })
  if (isSure) VarnelToast.show((await manager.remove()) ?? text.manageDone)
}
