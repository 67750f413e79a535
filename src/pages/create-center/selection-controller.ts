import { computed, signal } from '@preact/signals'
import { developerLog } from '../../core/developer-log'
import { PageController } from '../../navigation/page-controller'
import { copyText } from '../../platform/clipboard'
import { asFailure, ignoreFailure } from '../../platform/failure'
import { pickFiles } from '../../platform/pick-file'
import { canShare, share } from '../../platform/share'
import { writeMail } from '../../platform/write-mail'
import { VarnelFormat } from '../../text/format'
import { VarnelSelectionPageText } from '../../text/groups/create-center/selection-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'

export const mostFiles = 5
export const mostBytes = 20 * 1024 * 1024
const endings = ['txt', 'md', 'doc', 'docx', 'pdf', 'epub']

const sizeOf = (files: readonly File[]) => files.reduce((sum, { size }) => sum + size, 0)

/** An author writes to the editors about a book that is finished. */
export class SelectionController extends PageController {
  readonly files = signal<readonly File[]>([])
  private readonly isPicking = signal(false)
  readonly isContacting = signal(false)

  constructor(readonly address: string = import.meta.env.VITE_SELECTION_CONTACT) {
    super()
  }

  /** Few browsers hand on a Word or EPUB file: the author then adds it to the mail themselves. */
  readonly canAttach = computed(() => canShare({ text: '', files: [...this.files.value] }))

  copyAddress = (): Promise<void> => this.copy(textNow(VarnelSelectionPageText).emailCopied)

  pick = async (): Promise<void> => {
    if (this.isPicking.peek() || this.files.peek().length >= mostFiles) return
    this.isPicking.value = true
    this.accept(await pickFiles(endings))
    this.isPicking.value = false
  }

  /** Takes what fits, and says why the rest doesn't. */
  accept(chosen: readonly File[]): void {
    const text = textNow(VarnelSelectionPageText)
    let trouble = ''
    for (const file of chosen) {
      const files = this.files.peek()
      const ending = file.name.split('.').at(-1)!.toLowerCase()
      if (files.length >= mostFiles) {
        trouble = text.tooMany
        break
      }
      if (!endings.includes(ending)) trouble = text.unsupported
      else if (file.size === 0) trouble = text.pickFailed
      else if (files.some(({ name, size }) => name === file.name && size === file.size)) continue
      else if (sizeOf(files) + file.size > mostBytes) trouble = text.tooLarge({ size: VarnelFormat.bytes(mostBytes) })
      else this.files.value = [...files, file]
    }
    if (trouble) VarnelToast.show(trouble)
  }

  remove = (file: File): void => {
    this.files.value = this.files.peek().filter((other) => other !== file)
  }

  /** With files through whatever app takes them; without, or where none does, by mail. */
  contact = async (): Promise<void> => {
    if (this.isContacting.peek()) return
    this.isContacting.value = true
    const text = textNow(VarnelSelectionPageText)
    const { mailSubject: subject, mailBody: body } = text
    const recipient = text.mailRecipientLine({ email: this.address })
    const letter = { title: subject, text: `${recipient}\n\n${body}`, files: [...this.files.peek()] }
    if (letter.files.length > 0 && this.canAttach.peek()) {
      await this.copy(text.emailCopiedForShare)
      await share(letter).catch((thrown) => {
        developerLog('SelectionController', 'Files were not shared', asFailure(thrown))
        VarnelToast.show(text.shareFailed)
      })
    } else if (!(await writeMail({ to: this.address, subject, body }))) await this.copy(text.noMailApp)
    this.isContacting.value = false
  }

  /** The address stands on the page as well, for devices that refuse. */
  private copy = (told: string): Promise<void> =>
    copyText(this.address).then(() => VarnelToast.show(told), ignoreFailure)
}
