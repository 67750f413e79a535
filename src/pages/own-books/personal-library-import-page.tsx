/*
 * Shows how far a file has come on its way to becoming a book. Body reads the controller's signals
 * and picks one view: the choice of a file, the upload, the import, a refused import or a
 * duplicate. There is no step counter; a change of upload or current alone moves the page on. The
 * views send taps back to the controller, which opens the book at the end. Only stopping an import
 * asks the reader first.
 */
import type { ComponentChildren } from 'preact'
import { fileTitle } from '../../api/own-books/library-import'
import type { BookUpload } from '../../common/own-books/book-upload'
import { importLimits } from '../../common/own-books/import-limits'
import { importTrouble, type KnownImport } from '../../common/own-books/import-trouble'
import type { PersonalLibraryImportArgs } from '../../common/route-arguments/own-books-routes'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { SceneDrawing } from '../../ui/drawings/scene-drawing'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelReadingProgressBar } from '../../ui/states/varnel-progress-bar'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { PersonalLibraryImportController } from './personal-library-import-controller'
import styles from './personal-library-import-page.module.css'

type Props = PageProps<PersonalLibraryImportController>

function PersonalLibraryImportPage({ controller }: Props) {
  const text = useText(PersonalLibraryText)
  return (
    <VarnelPage title={text.importTitle} backLabel={text.back}>
      <Body controller={controller} />
    </VarnelPage>
  )
}

/** What the file has come to. */
function Body({ controller }: Props) {
  const text = useText(PersonalLibraryText)
  const upload = controller.upload.value
  const current = controller.current.value
  // Comes before everything else, since a duplicate can be reported by the upload or by the
  // refusal of an import. A refused duplicate would otherwise land in the branch below and offer a
  // retry instead of the book that exists.
  if (controller.duplicateOf.value) return <Duplicate controller={controller} />
  if (upload?.isBusy.value) return <Uploading upload={upload} />
  // Covers a fresh page and an upload that ended without an import. In the second case the upload
  // brings the words for what happened and says whether sending it again makes sense.
  if (!current) return <FileChoice controller={controller} trouble={upload?.words} canRetry={upload?.canRetry.value} />
  // A refusal leaves the import in being, so the retry commits the same session and no file has to
  // be brought again.
  if (current.refusal) {
    const retry = { label: text.retry, onPress: controller.retryCommit, 'data-key': 'personal-library-retry-commit' }
    return <VarnelPageState drawing="letter" title={importTrouble(current, text) ?? ''} action={retry} />
  }
  const trouble = importTrouble(current, text)
  // Here the import itself came to nothing. canRetry is left out, so the reader can only choose
  // another file.
  if (trouble) return <FileChoice controller={controller} trouble={trouble} />
  return <UnderWay controller={controller} current={current} />
}

interface FileChoiceProps extends Props {
  /** Why the last file has not become a book. */
  readonly trouble?: string | null
  /**
   * Concerns sending the same file again, so it is passed on only for an upload.
   */
  readonly canRetry?: boolean
}

function FileChoice({ controller, trouble, canRetry = false }: FileChoiceProps) {
  const text = useText(PersonalLibraryText)
  const capabilities = controller.capabilities.value
  // Null until the server has said what it takes. The limits and the quota are left out until
  // then.
  const limits = capabilities && importLimits(capabilities)
  const rejection = limits ? text.fileRejected(limits) : text.parseFailed('')
  // A file rejected on the device was never sent, so its message goes before any trouble of an
  // upload. Whatever ends up in error also takes the place of the limits and turns the button's
  // label into chooseAgain.
  const error = controller.isRejected.value ? rejection : trouble
  return (
    <div class={styles.choice}>
      <SceneDrawing name="shelf" width={176} />
      <div class={styles.words}>
        {error ? (
          <p class={styles.title} role="alert" data-key="personal-library-import-error">
            {error}
          </p>
        ) : (
          limits && <p class={styles.title}>{text.limits(limits)}</p>
        )}
        {capabilities && (
          <p class={styles.note}>
            {text.quota({
              books: capabilities.books.used,
              bookLimit: capabilities.books.limit,
              used: VarnelFormat.bytes(capabilities.bytes.used),
              limit: VarnelFormat.bytes(capabilities.bytes.limit),
            })}
          </p>
        )}
      </div>
      <div class={styles.actions}>
        {canRetry && (
          <VarnelButton
            label={text.retryUpload}
            variant="bordered"
            onPressed={controller.retryUpload}
            data-key="personal-library-retry-upload"
          />
        )}
        <VarnelButton
          label={error ? text.chooseAgain : text.pickAction}
          onPressed={() => void controller.chooseFile()}
          data-key="personal-library-pick"
        />
      </div>
    </div>
  )
}

interface FileUnderWayProps {
  readonly title: string
  readonly status: string
  readonly children: ComponentChildren
  readonly 'data-key'?: string
}

/**
 * The common frame for a file being sent and one being imported. The words have the role status,
 * so screen readers hear of a change without losing their place. data-key isn't a valid variable
 * name, which is why it is read from the rest.
 */
const FileUnderWay = ({ title, status, children, ...rest }: FileUnderWayProps) => (
  <div class={styles.choice} data-key={rest['data-key']}>
    <SceneDrawing name="shelf" width={176} />
    <div class={styles.words} role="status">
      <p class={styles.title}>{title}</p>
      <p class={styles.note}>{status}</p>
    </div>
    {children}
  </div>
)

function Uploading({ upload }: { readonly upload: BookUpload }) {
  const text = useText(PersonalLibraryText)
  const progress = upload.progress.value
  // Progress is a fraction: 0.426 shows as 43 percent, while the bar gets the unrounded value.
  return (
    <FileUnderWay title={fileTitle(upload.fileName)} status={text.uploading({ percent: Math.round(progress * 100) })}>
      <div class={styles.progress}>
        <VarnelReadingProgressBar progress={progress} color="var(--accent)" trackColor="var(--surface-sunken)" />
      </div>
    </FileUnderWay>
  )
}

function UnderWay({ controller, current }: Props & { readonly current: KnownImport }) {
  const text = useText(PersonalLibraryText)
  // A committed import can be seen for a moment before the controller opens its book, so it counts
  // as ready too. From here on the button for cancelling is gone.
  const isReady = current.status === 'ready' || current.status === 'committed'
  // The last case takes whatever is neither ready nor queued. Imports that failed never get here,
  // as Body has sent those with trouble back to the choice of a file.
  const status = isReady ? text.importing : current.status === 'queued' ? text.queued : text.parsing
  return (
    <FileUnderWay title={current.defaultTitle} status={status} data-key="personal-library-parsing">
      <VarnelSpinner size={24} />
      {!isReady && (
        <VarnelButton
          label={text.cancelImport}
          variant="bordered"
          loading={controller.isCancelling.value}
          onPressed={() => void confirmCancel(controller, text)}
          data-key="personal-library-cancel-import"
        />
      )}
    </FileUnderWay>
  )
}

/**
 * The import goes on while the sheet is open. cancel therefore looks up the session anew after the
 * answer, and does nothing if there is none by then.
 */
async function confirmCancel(controller: PersonalLibraryImportController, text: PersonalLibraryText): Promise<void> {
  const isSure = await VarnelSheet.confirm({
    title: text.cancelImportTitle,
    confirmLabel: text.cancelImport,
    cancelLabel: text.keepImport,
    danger: true,
  })
  if (isSure) await controller.cancel()
}

/** The same file has been brought before. */
function Duplicate({ controller }: Props) {
  // Closing calls startAnew, which empties the upload and the session from which duplicateOf is
  // worked out, so Body falls back to the choice of a file. Opening replaces this page with the
  // book made earlier.
  const text = useText(PersonalLibraryText)
  return (
    <div class={styles.choice}>
      <SceneDrawing name="shelf" width={176} />
      <p class={styles.title} role="status">
        {text.duplicateTitle}
      </p>
      <div class={styles.actions}>
        <VarnelButton label={text.close} variant="bordered" onPressed={controller.startAnew} />
        <VarnelButton
          label={text.duplicateOpen}
          onPressed={controller.openDuplicate}
          data-key="personal-library-open-duplicate"
        />
      </div>
    </div>
  )
}

export default pageModule({
  page: PersonalLibraryImportPage,
  // Without arguments the page starts from the library's upload, if there is one; with them it
  // follows the session they name.
  controller: (args: PersonalLibraryImportArgs | undefined) => new PersonalLibraryImportController(args),
})
