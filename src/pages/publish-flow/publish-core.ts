import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { authorPublishApi } from '../../api/publishing/author-publish-api'
import { type CreateCenterDraft, type DraftFields, newDraft } from '../../common/authoring/draft'
import { draftStore, type StoredDraft } from '../../common/authoring/draft-store'
import { OpenDraft } from '../../common/authoring/open-draft'
import { type Json, jsonMap, jsonString, jsonStringOrNull } from '../../core/json'
import { onChange } from '../../core/on-change'
import { sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import type { PageController } from '../../navigation/page-controller'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'

export const workForms = ['serial', 'single', 'book'] as const
export type WorkForm = (typeof workForms)[number]

/** Words of the flow, in the language of the moment in which they show. */
export const say = (pick: (text: VarnelPublishFlowPageText) => string) => () => pick(textNow(VarnelPublishFlowPageText))

/** What a matter keeps with the draft: its part of the release, and perhaps of the draft itself. */
interface KeptPart {
  /** Followed like a signal: whatever it reads is saved when it changes. */
  readonly write: () => Json
  readonly read: (release: Json, draft: CreateCenterDraft | null) => void
  /** Where the chapter is written, its words. */
  readonly draft?: () => Partial<DraftFields>
}

/** Of the last draft that was published, its work: another tab may still show the draft. */
const lastPublished: AccountRecord<Json> = { key: 'create_center.last_published', fromJson: (json) => jsonMap(json) }

/** Drafts of other pages, and names that mean something to addresses. */
const isForeign = (id: string): boolean => id.startsWith('serial:') || /^\.{0,2}$/.test(id)

const newId = () => `draft-${Math.floor((performance.timeOrigin + performance.now()) * 1000).toString(36)}`

/**
 * A new work on its way to its readers. The matters around it (text, book, facts, rights, sending) own their signals, and
 * say by `keep` what of them belongs to the draft: that reaches the device while the author types.
 */
export class PublishCore {
  readonly api = find(authorPublishApi)
  readonly draft: OpenDraft
  readonly form = signal<WorkForm>('serial')
  /** It is being sent: nothing may be changed. */
  readonly isPublishing = signal(false)
  /** Why there is no work yet, or something of it is still missing. */
  readonly trouble = signal<VarnelInlineError | null>(null)
  readonly savedAt = signal<Date | null>(null)
  private readonly published = signal(false)
  private readonly parts: KeptPart[] = []
  private readonly isSameAccount = sameAccount()

  constructor(
    readonly life: PageController,
    wantedId: string | undefined,
  ) {
    const id = wantedId?.trim() ?? ''
    this.draft = new OpenDraft(isForeign(id) ? newId() : id)
    life.onClose(() => this.draft.close())
    this.keep({
      write: () => ({ work_form: this.form.value }),
      read: ({ work_form }) => {
        this.form.value = workForms.find((form) => form === work_form) ?? 'serial'
      },
    })
  }

  /** The draft has become a work, and is gone. */
  get isPublished(): ReadonlySignal<boolean> {
    return this.published
  }

  /** Nobody writes here: another tab does, it is being sent, or the work is out. */
  readonly isClosed = computed(() => !this.draft.isHere.value || this.isPublishing.value || this.published.value)

  /** Whether an answer still counts: the page is open, in the same hands. */
  isCurrent = (): boolean => !this.life.isClosed && this.isSameAccount()

  keep(part: KeptPart): void {
    this.parts.push(part)
  }

  /** Once all matters are there. */
  begin(): void {
    this.read()
    this.life.onClose(onChange(this.contents, () => this.draft.changed(this.toDraft)))
  }

  /** From the device, as another tab may have left it. */
  read = (): void => {
    const { id, userId } = this.draft
    const draft = this.draft.read()
    const release = find(draftStore).release(id, userId)
    for (const { read } of this.parts) read(release, draft)
    this.savedAt.value = draft?.updatedAt ?? null
  }

  /** All that the author has made, as one text. */
  get words(): string {
    return JSON.stringify(this.contents())
  }

  /** The work that another tab has made of the draft. */
  get workOfOtherTab(): string | null {
    const { id, userId } = this.draft
    return jsonStringOrNull(find(localStorageService).readRecord(lastPublished, userId), id)
  }

  /** Writes everything down now. Ends when it is known whether the device has taken it. */
  save = (): Promise<void> => {
    this.draft.changed(this.toDraft)
    return this.draft.save()
  }

  /** The draft has become this work. */
  end(workId: string): void {
    const { id, userId } = this.draft
    const store = find(draftStore)
    const draft = this.form.peek() === 'book' ? this.draft.read() : null
    const title = jsonString(store.release(id, userId), 'chapter_title')
    // A chapter that was written before its author took a book file is no part of that book.
    const beside = draft?.body.trim() ? newDraft({ ...draft, id: newId(), title, stepIndex: 0 }) : null
    this.published.value = true
    find(localStorageService).writeRecord(lastPublished, { [id]: workId }, userId)
    store.remove(id, userId, beside?.id)
    if (beside) store.save(beside, userId)
    // Another tab that takes it over now is led to the work, and closes nothing here.
    this.draft.close()
  }

  private readonly contents = () => ({
    ...Object.assign({}, ...this.parts.map(({ write }) => write())),
    draft: Object.assign({}, ...this.parts.map(({ draft }) => draft?.() ?? {})),
  })

  private readonly toDraft = (): StoredDraft | null => {
    if (this.published.peek()) return null
    const { draft: fields, ...release } = this.contents()
    const draft = newDraft({ id: this.draft.id, ...fields })
    const { pending, book_session, cover_file, chapter_title } = release
    const isEmpty = !`${chapter_title}${draft.body}`.trim()
    if (isEmpty && !pending && !book_session && !cover_file && !draft.headerImage) return null
    this.savedAt.value = draft.updatedAt
    return { draft, release }
  }
}
