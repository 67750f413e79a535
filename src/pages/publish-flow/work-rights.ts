import { computed, signal } from '@preact/signals'
import {
  isAttributed,
  isWebAddress,
  type PublicDomainDuplicate,
  type PublishSource,
} from '../../api/publishing/author-publish'
import { developerLog } from '../../core/developer-log'
import { jsonString, jsonTrimmedOrNull } from '../../core/json'
import { Latest } from '../../core/latest'
import { backendMessageOr } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { pickFile, readFile } from '../../platform/pick-file'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { VarnelBookAttributionText } from '../../text/groups/book-detail/book-attribution-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { type PublishCore, say } from './publish-core'
import type { WorkFacts } from './work-facts'
import type { WorkSorting } from './work-sorting'

export const publishSources: readonly PublishSource[] = ['original', 'licensed', 'reprint', 'publicDomain']

const proofTypes = new Map([
  ['pdf', 'application/pdf'],
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
])

/** The title has to rest for so long before it is looked for among others. */
const restTime = 600

/** By which right a new work stands here. */
export class WorkRights {
  readonly source = signal<PublishSource>('original')
  readonly isDeclared = signal(false)
  readonly isReprintAccepted = signal(false)
  readonly originalAuthor = signal('')
  /** Where it was found: an address, or words. */
  readonly reference = signal('')
  readonly proof = signal<{ readonly id: string; readonly name: string } | null>(null)
  readonly isUploadingProof = signal(false)
  readonly proofError = signal<VarnelInlineError | null>(null)
  /** Null before anybody has looked. */
  readonly duplicates = signal<readonly PublicDomainDuplicate[] | null>(null)
  private readonly lookups: Latest

  constructor(
    private readonly core: PublishCore,
    private readonly sorting: WorkSorting,
    private readonly facts: WorkFacts,
  ) {
    this.lookups = new Latest(core.life)
    core.keep({
      write: () => ({
        source: this.source.value,
        declaration: this.isDeclared.value,
        reprint_accepted: this.isReprintAccepted.value,
        original_author: this.originalAuthor.value,
        source_ref: this.reference.value,
        proof_id: this.proof.value?.id ?? null,
        proof_name: this.proof.value?.name ?? null,
      }),
      read: (release) => {
        const [id, name] = [jsonTrimmedOrNull(release, 'proof_id'), jsonString(release, 'proof_name')]
        this.source.value = publishSources.find((source) => source === release.source) ?? 'original'
        this.isDeclared.value = release.declaration === true
        this.isReprintAccepted.value = release.reprint_accepted === true
        this.originalAuthor.value = jsonString(release, 'original_author')
        this.reference.value = jsonString(release, 'source_ref')
        this.proof.value = id === null ? null : { id, name }
      },
    })
  }

  readonly isAttributed = computed(() => isAttributed(this.source.value))
  readonly isLookingForDuplicates = computed(() => this.lookups.busy.value)

  canPublish = (source: PublishSource): boolean =>
    !isAttributed(source) ||
    this.core.api.contractProposalsEnabled ||
    this.sorting.catalog.value?.attributedPublishingEnabled === true

  readonly problem = computed((): VarnelInlineError | null => {
    const source = this.source.value
    if (!this.canPublish(source)) return say((text) => text.sourceUnavailable)
    if (source === 'original') return this.isDeclared.value ? null : say((text) => text.declarationRequired)
    if (source === 'licensed') return this.proof.value ? null : say((text) => text.proofRequired)
    const [author, reference] = [this.originalAuthor.value.trim(), this.reference.value.trim()]
    if (author === '') return say((text) => text.originalAuthorRequired)
    const fits =
      ContentTextLimits.fits(author, 300) && ContentTextLimits.fits(reference, isWebAddress(reference) ? 2000 : 300)
    if (!fits) return () => textNow(VarnelErrorText).contentTooLong
    if (source === 'publicDomain') return null
    if (reference === '') return say((text) => text.sourceRefRequired)
    return this.isReprintAccepted.value ? null : say((text) => text.reprintConfirmRequired)
  })

  /** Somebody may have published the same book already. Asked when the title rests. */
  lookForDuplicates = async (): Promise<void> => {
    const title = this.facts.title.peek().trim()
    this.duplicates.value = null
    const isWanted = this.source.peek() === 'publicDomain' && this.core.api.contractProposalsEnabled && title !== ''
    if (!isWanted) return this.lookups.drop()
    const ask = async (isCurrent: () => boolean) => {
      await new Promise((resolve) => setTimeout(resolve, restTime))
      const locale = VarnelSupportedLanguage.policyLocale(this.facts.language.peek())
      return this.core.api.publicDomainDuplicates(title, locale).ask(isCurrent)
    }
    await this.lookups.run(ask, (duplicates) => {
      this.duplicates.value = duplicates
    })
  }

  pickProof = async (): Promise<void> => {
    if (this.core.isClosed.peek() || this.isUploadingProof.peek()) return
    const file = await pickFile([...proofTypes.keys()])
    const contentType = file && proofTypes.get(file.name.split('.').at(-1)!.toLowerCase())
    if (!file || !contentType || this.core.isClosed.peek()) return
    this.isUploadingProof.value = true
    this.proofError.value = null
    try {
      const { name } = file
      const id = await this.core.api.uploadProof({ name, contentType, bytes: await readFile(file) })
      if (this.core.isCurrent()) this.proof.value = { id, name }
    } catch (thrown) {
      const failure = asFailure(thrown)
      developerLog('PublishFlowController', 'A proof was not sent', failure)
      this.proofError.value = () => backendMessageOr(failure, textNow(VarnelBookAttributionText).uploadFailed)
    } finally {
      this.isUploadingProof.value = false
    }
  }

  removeProof = (): void => {
    if (!this.core.isClosed.peek()) this.proof.value = null
  }
}
