/*
 * Holds the state of one request about a work's rights and carries it out. Proofs are uploaded one
 * at a time as they are chosen, and the request itself names them only by the ids that came back.
 * The signals are written by the form, while canAddProof and canSubmit tell it what is possible
 * now. Uploading and sending shut each other out, so the list of proofs can't grow under a request
 * on its way. Both modes share the same Sending and differ in what they require and which call
 * they make.
 */
import { computed, signal } from '@preact/signals'
import { authorPublishApi } from '../../api/publishing/author-publish-api'
import { readerWorkApi, type TakedownRequest } from '../../api/works/reader-work-api'
import { Sending } from '../../common/sending/sending'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { backendMessageOr } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { pickFile, readFile } from '../../platform/pick-file'
import { VarnelBookAttributionText } from '../../text/groups/book-detail/book-attribution-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'

/** An author asks for their work, or a rights holder for its removal or correction. */
export type WorkRightsMode = 'claim' | 'takedown'

/**
 * The form draws its choices from these lists in this order, and the types of the signals below
 * come from them too. The values go to the server as they stand.
 */
export const identities = ['author', 'publisher_or_agent', 'other_rights_holder'] as const
export const requestedActions = ['remove_work', 'correct_attribution'] as const

interface Proof {
  readonly id: string
  readonly name: string
}

const maxProofs = 10
/**
 * 52,428,800 bytes; a file of exactly this size still passes.
 */
const maxBytes = 50 * 1024 * 1024
/**
 * The keys are also the endings offered to the file picker, so a new kind needs only an entry
 * here.
 */
const contentTypes = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['pdf', 'application/pdf'],
])
const emailForm = /^[^@\s]+@[^@\s]+\.[^@\s]+$/

/**
 * Each name must also be a text in VarnelBookAttributionText, where explain looks it up.
 */
type Explanation = 'emailInvalid' | 'fileTooLarge' | 'fileUnsupported' | 'uploadFailed'

/** One request about the rights in a work, from its proofs to its sending. */
export class WorkRightsController extends PageController {
  readonly proofs = signal<readonly Proof[]>([])
  readonly isDeclared = signal(false)
  readonly email = signal('')
  readonly identity = signal<(typeof identities)[number]>('author')
  readonly requestedAction = signal<(typeof requestedActions)[number]>('remove_work')
  readonly isUploading = signal(false)
  readonly sending: Sending<TakedownRequest, true>
  readonly error = signal<VarnelInlineError | null>(null)

  constructor(
    readonly mode: WorkRightsMode,
    readonly workId: string,
  ) {
    super()
    const api = find(readerWorkApi)
    // False and missing both become null, so only a pending claim counts as found.
    const findClaim = async () => (await api.workDetail(workId).ask()).attribution?.hasPendingClaim || null
    this.sending = new Sending<TakedownRequest, true>('WorkRightsController', {
      send: async (request) => {
        // A claim sends nothing but the proofs; address, identity and action matter for a takedown
        // only.
        await (mode === 'claim' ? api.submitClaim(workId, request.proofRefs) : api.submitTakedown(workId, request))
        return true
      },
      // Demands can't be read again. A second one for the same does no harm, since people answer them.
      find: mode === 'claim' ? findClaim : undefined,
      failed: () => textNow(VarnelBookAttributionText).submitFailed,
    })
    // The sheet shows either of two errors, its own or that of the sending, so a change of the
    // address has to clear both.
    this.watch(
      () => this.email.value,
      () => {
        this.error.value = null
        this.sending.forgetError()
      },
    )
  }

  /**
   * A computed runs only when it is read. That matters here, as sending is set in the constructor
   * after this field has been made.
   */
  readonly canAddProof = computed(
    () => !this.isUploading.value && !this.sending.isBusy.value && this.proofs.value.length < maxProofs,
  )

  /**
   * A takedown needs just some address, and its form is checked on submitting, where an error can
   * explain it. A claim needs at least one proof and the declaration.
   */
  readonly canSubmit = computed(() => {
    if (this.isUploading.value || this.sending.isBusy.value) return false
    if (this.mode === 'takedown') return this.email.value.trim() !== ''
    return this.proofs.value.length > 0 && this.isDeclared.value
  })

  addProof = async (): Promise<void> => {
    if (!this.canAddProof.peek()) return
    const file = await pickFile([...contentTypes.keys()])
    // The reader may have sent the request, or opened a second choice, meanwhile.
    if (!file || this.isClosed || !this.canAddProof.peek()) return
    // Takes what follows the last dot: "Vertrag.PDF" gives "pdf". A name without a dot is looked
    // up whole, so "scan" finds nothing and is refused.
    const contentType = contentTypes.get(file.name.split('.').at(-1)!.toLowerCase())
    if (!contentType) return this.explain('fileUnsupported')
    if (file.size === 0 || file.size > maxBytes) return this.explain('fileTooLarge')
    // Set without an await since the check above, so two uploads can't both get past it.
    this.isUploading.value = true
    this.error.value = null
    try {
      const { name } = file
      const id = await find(authorPublishApi).uploadProof({ name, contentType, bytes: await readFile(file) })
      // Reads the list again after the upload, since a proof may be removed while another is on
      // its way.
      this.proofs.value = [...this.proofs.peek(), { id, name }]
    } catch (thrown) {
      developerLog('WorkRightsController', '上传权属材料失败', asFailure(thrown))
      this.explain('uploadFailed', thrown)
    } finally {
      this.isUploading.value = false
    }
  }

  /**
   * Does nothing during sending, when the ids are already part of the request.
   */
  removeProof = (id: string): void => {
    if (!this.sending.isBusy.peek()) this.proofs.value = this.proofs.peek().filter((proof) => proof.id !== id)
  }

  /** True when the server took the request. */
  submit = async (): Promise<boolean> => {
    if (!this.canSubmit.peek()) return false
    const contactEmail = this.email.peek().trim()
    // Claims skip this, since they have no field for an address.
    if (this.mode === 'takedown' && !emailForm.test(contactEmail)) {
      this.explain('emailInvalid')
      return false
    }
    const proofRefs = this.proofs.peek().map(({ id }) => id)
    const [identity, requestedAction] = [this.identity.peek(), this.requestedAction.peek()]
    this.error.value = null
    const sent = await this.sending.run({ identity, contactEmail, requestedAction, proofRefs })
    return sent?.end === 'done'
  }

  /**
   * Counts proofs and the address as typed, even a lone space. The declaration and the choices
   * don't count.
   */
  override hasChanges(): boolean {
    return this.proofs.peek().length > 0 || this.email.peek() !== ''
  }

  /** In the server's own words where it sent some. */
  private explain(explanation: Explanation, thrown?: unknown): void {
    // The empty fallback shows that the server sent no words. The page's own are then kept as a
    // function, so they are looked up when shown.
    this.error.value = backendMessageOr(thrown, '') || (() => textNow(VarnelBookAttributionText)[explanation])
  }
}
