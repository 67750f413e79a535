import { computed, signal } from '@preact/signals'
import type { AuthorPublishResult } from '../../api/publishing/author-publish'
import { developerLog } from '../../core/developer-log'
import { backendMessageOr } from '../../net/backend-api-error'
import { sendAgain } from '../../net/sent'
import { asFailure, Failure } from '../../platform/failure'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { textNow } from '../../text/use-text'
import { PendingParts } from './pending-parts'
import { say } from './publish-core'
import type { PublishFlowController } from './publish-flow-controller'
import { PublishRequest } from './publish-request'

/** The readers' side may take a moment to know a new work. */
const notYet = (thrown: unknown): never => {
  throw new Failure('The new work is not there yet', { cause: asFailure(thrown) })
}

/** The last step: a work comes of the draft, and gets what can only follow it. */
export class Publishing {
  readonly result = signal<AuthorPublishResult | null>(null)
  /** The author has tried, and something is missing: that is followed while they mend it. */
  private readonly showsProblem = signal(false)
  readonly parts: PendingParts
  readonly request: PublishRequest

  constructor(private readonly flow: PublishFlowController) {
    this.parts = new PendingParts(flow)
    this.request = new PublishRequest(flow, this.parts)
  }

  readonly error = computed(() => {
    const { core, problem } = this.flow
    return core.trouble.value ?? this.parts.refusal.value ?? (this.showsProblem.value ? problem.value : null)
  })

  publish = async (): Promise<void> => {
    const { core, problem, book } = this.flow
    if (core.isClosed.peek() || this.flow.isUploading.peek()) return
    if (!core.isCurrent()) {
      core.trouble.value = say((text) => text.sessionExpired)
      return
    }
    if (core.form.peek() === 'book') {
      await book.resume()
      if (core.isClosed.peek()) return
      if (book.isAwaited.peek()) {
        core.trouble.value = book.error.peek() ?? book.problem.peek()
        return
      }
    }
    core.save()
    const isUnchanged = this.request.isUnchanged()
    core.trouble.value = null
    this.showsProblem.value = !isUnchanged
    if (!isUnchanged && problem.peek()) return
    core.isPublishing.value = true
    try {
      const result = await this.request.send()
      if (result && core.isCurrent()) await this.finish(result)
    } catch (thrown) {
      this.explain(asFailure(thrown))
    } finally {
      core.isPublishing.value = false
    }
  }

  private async finish(result: AuthorPublishResult): Promise<void> {
    const { core } = this.flow
    // The server has said yes: whatever else it says now, the work isn't called unpublished.
    const seen = await sendAgain(() => core.api.verifyResult(result).catch(notYet))
    if (seen.end !== 'done') {
      core.trouble.value = () => textNow(VarnelSendingText).unsure
      return
    }
    if (!(await this.parts.keep(result, this.request.importedFirst))) return
    core.end(result.workId)
    this.result.value = result
    await this.parts.send(result)
  }

  private explain(failure: Failure): void {
    const { core } = this.flow
    developerLog('PublishFlowController', 'The work was not published', failure)
    if (core.isCurrent()) core.trouble.value = backendMessageOr(failure, '') || say((text) => text.releaseInvalid)
  }
}
