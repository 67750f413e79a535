import type { AuthorImportChapter, AuthorImportSession } from '../../api/publishing/author-import'
import { authorImportApi, type IsCurrent } from '../../api/publishing/author-import-api'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { Failure } from '../../platform/failure'
import { pickFile, readFile } from '../../platform/pick-file'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { textNow } from '../../text/use-text'

const formats = ['epub', 'txt', 'md', 'mobi']
const [askEvery, mostQuestions] = [1500, 120]

export interface AuthorBook {
  readonly session: AuthorImportSession
  readonly chapters: readonly AuthorImportChapter[]
  readonly fileName: string
}

/**
 * Lets the author choose a book file, which the server takes apart into chapters; null when they choose none, or when it
 * isn't wanted any more. `onChosen` is called once there is a file.
 */
export async function pickAuthorBook(
  isCurrent: IsCurrent,
  { targetWorkId, onChosen = () => {} }: { readonly targetWorkId?: string; readonly onChosen?: () => void } = {},
): Promise<AuthorBook | null> {
  const text = textNow(VarnelPublishFlowPageText)
  const refusal = (code: string, message: string) => new BackendApiError({ code, message })
  const imports = find(authorImportApi)
  const file = isCurrent() ? await pickFile(formats) : null
  if (!file || !isCurrent()) return null
  onChosen()
  const format = file.name.split('.').at(-1)!.toLowerCase()
  if (!formats.includes(format)) throw refusal('import_file_format_invalid', text.bookUnsupported)
  const bytes = await readFile(file).catch((thrown) => {
    if (!(thrown instanceof Failure)) throw thrown
    throw refusal('import_file_read_failed', text.bookReadFailed)
  })
  if (!isCurrent()) return null
  if (bytes.length === 0) throw refusal('import_file_empty', text.bookReadFailed)
  let session = await imports.start({ name: file.name, format, bytes }, isCurrent, targetWorkId)
  for (let asked = 0; session.isUnderWay && asked < mostQuestions; asked++) {
    await new Promise((resolve) => setTimeout(resolve, askEvery))
    if (!isCurrent()) return null
    session = await imports.session(session.sessionId).ask(isCurrent)
  }
  const chapters = session.isReady ? await imports.chapters(session.sessionId, isCurrent) : []
  if (!isCurrent()) return null
  if (chapters.length === 0) throw refusal('import_parse_failed', text.bookParseFailed)
  return { session, chapters, fileName: file.name }
}
