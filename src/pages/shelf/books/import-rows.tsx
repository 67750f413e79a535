import { fileTitle } from '../../../api/own-books/library-import'
import { importTrouble, type KnownImport } from '../../../common/own-books/import-trouble'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { useText } from '../../../text/use-text'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import type { ShelfController } from '../shelf-controller'

/** Files that are becoming books, and how far they are. */
export function ImportRows({ controller }: { readonly controller: ShelfController }) {
  const text = useText(PersonalLibraryText)
  const { imports, upload } = controller.books
  const sent = upload.value
  const statusOf = (it: KnownImport) =>
    importTrouble(it, text) ??
    (it.status === 'ready' ? text.importing : it.status === 'queued' ? text.queued : text.parsing)
  return (
    <>
      {sent && (
        <VarnelSettingRow
          title={fileTitle(sent.fileName)}
          subtitle={sent.words ?? text.uploading({ percent: Math.round(sent.progress.value * 100) })}
          onTap={() => void controller.openImport()}
          minHeight={72}
          data-key="shelf-upload"
        />
      )}
      {imports.value.map((it) => (
        <VarnelSettingRow
          key={it.sessionId}
          title={it.defaultTitle}
          subtitle={statusOf(it)}
          onTap={() => void controller.openImport(it.sessionId)}
          minHeight={72}
          data-key={`shelf-import-${it.sessionId}`}
        />
      ))}
    </>
  )
}
