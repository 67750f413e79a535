import { computed, signal } from '@preact/signals'
import type { AuthorSerializationStatus } from '../../../api/publishing/author-work'
import { type Sent, sendAgain, untilGone } from '../../../net/sent'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { VarnelInlineError } from '../../../text/inline-error'
import { textNow } from '../../../text/use-text'
import { askChapterPrice } from './price-sheet'
import { lacksChapterPrice, type WorkCore, wordsOf } from './work-core'

/** Null when the author sets no price: a story that goes on may need one for each chapter first. */
export async function changeSerialization(
  core: WorkCore,
  serializationStatus: AuthorSerializationStatus,
): Promise<Sent<unknown> | null> {
  const sent = await core.change({ serializationStatus })
  if (sent.end !== 'refused' || !lacksChapterPrice(sent.failure)) return sent
  const chapterPriceCoins = await askChapterPrice()
  if (chapterPriceCoins === null || core.life.isClosed) return null
  return core.change({ serializationStatus, chapterPriceCoins })
}

/** Whether a work goes on, is out, or is to go. */
export class WorkStanding {
  private readonly busy = signal(false)
  readonly isBusy = computed(() => this.busy.value)
  /** Why the work couldn't be handed in again. */
  readonly error = signal<VarnelInlineError | null>(null)
  /** The author is asked for the title before the work goes for good. */
  readonly isDeleting = signal(false)
  readonly typedTitle = signal('')

  constructor(private readonly core: WorkCore) {}

  /** `error` in the present language. */
  get words(): string | null {
    return this.error.value && VarnelInlineError.value(this.error.value)
  }

  private readonly work = computed(() => this.core.work.value)
  readonly canArchive = computed(
    () => this.work.value?.publicationStatus === 'published' && this.core.allows('archive'),
  )
  readonly canDelete = computed(
    () => this.work.value?.publicationStatus === 'draft' && this.core.allows('delete_draft'),
  )
  readonly canRepublish = computed(() => {
    const work = this.work.value
    const isBack = work?.publicationStatus === 'archived' || work?.isRejected === true
    return isBack && this.core.allows('resubmit_for_publication')
  })
  readonly canConfirmDelete = computed(
    () => this.canDelete.value && !this.busy.value && this.typedTitle.value.trim() === this.work.value?.title.trim(),
  )

  toggleDeleting = (): void => {
    this.isDeleting.value = !this.isDeleting.peek()
    this.typedTitle.value = ''
  }

  /** Null where nothing was sent. */
  setSerialization = (serializationStatus: AuthorSerializationStatus): Promise<Sent<unknown> | null> =>
    this.once(async () => {
      const { canEdit, hasConflict } = this.core
      return !canEdit.peek() || hasConflict.peek() ? null : changeSerialization(this.core, serializationStatus)
    })

  archive = (): Promise<Sent<unknown> | null> =>
    this.once(async () => {
      if (!this.canArchive.peek()) return null
      const { api, workId } = this.core
      return this.core.command(
        () => api.archive(workId),
        ({ work }) => work.publicationStatus === 'archived',
      )
    })

  remove = (): Promise<Sent<unknown> | null> =>
    this.once(async () => {
      const { api, workId } = this.core
      return sendAgain(untilGone(() => api.deleteWork(workId)))
    })

  republish = async (): Promise<void> => {
    if (!this.canRepublish.peek()) return
    this.error.value = null
    const sent = await this.once(() => {
      const { api, workId } = this.core
      return this.core.command(
        () => api.resubmitForPublication(workId),
        ({ work }) => work.publicationStatus !== 'archived' && !work.isRejected,
      )
    })
    if (sent && sent.end !== 'done') {
      this.error.value = () => wordsOf(sent, textNow(VarnelCreatorWorkDetailPageText).saveFailed)
    }
  }

  private async once<T>(run: () => Promise<T | null>): Promise<T | null> {
    if (this.busy.peek()) return null
    this.busy.value = true
    try {
      return await run()
    } finally {
      this.busy.value = false
    }
  }
}
