import { type ReadonlySignal, signal } from '@preact/signals'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { sendOnce } from '../../net/sent'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { holdInTab, type TabHold } from '../../platform/tab-hold'
import type { CreateCenterDraft } from './draft'
import { DraftPictures } from './draft-pictures'
import { draftStore, type StoredDraft } from './draft-store'

/** The most that is lost when the browser is killed. */
const saveEvery = 500

/**
 * A draft under its author's hands. What is typed reaches the device while they type, also when the page goes. One tab
 * writes it; another can take it over.
 */
export class OpenDraft {
  private readonly here = signal(true)
  /** Whether this tab writes it; else the page only shows it. */
  readonly isHere: ReadonlySignal<boolean> = this.here
  private readonly kept = signal(true)
  /** Whether the device has taken what was written last. */
  readonly isKept: ReadonlySignal<boolean> = this.kept
  readonly pictures: DraftPictures
  /** Whose draft it is, whoever signs in while it is open. */
  readonly userId = find(localStorageService).userId ?? undefined
  private readonly hold: TabHold
  private readonly stopListening: () => void
  private isTakingOver = false
  private unsaved: (() => StoredDraft | null) | null = null
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(readonly id: string) {
    this.pictures = new DraftPictures(id, this.userId)
    this.hold = holdInTab(`varnel.draft.${this.userId}.${id}`, (isHere) => {
      if (!isHere) this.save()
      this.here.value = isHere && !this.isTakingOver
    })
    this.stopListening = listenToLifecycle({ paused: this.save })
  }

  read = (): CreateCenterDraft | null => find(draftStore).find(this.id, this.userId)

  /** Takes down what `make` gives soon, or removes the draft where it gives nothing. */
  changed(make: () => StoredDraft | null): void {
    if (!this.here.peek()) return
    this.unsaved = make
    this.timer ??= setTimeout(this.save, saveEvery)
  }

  /** Ends when it is known whether the device has taken it. */
  readonly save = async (): Promise<void> => {
    clearTimeout(this.timer)
    this.timer = undefined
    const make = this.unsaved
    this.unsaved = null
    if (!make) return
    const made = make()
    if (made) find(draftStore).save(made.draft, this.userId, made.release)
    else if (this.read()) find(draftStore).remove(this.id, this.userId)
    const saved = await sendOnce(() => find(draftStore).saved(this.id, this.userId))
    this.kept.value = saved.end === 'done'
  }

  /** Takes it from the other tab, which first saves what it has. Nothing can be written here before `read` has shown that. */
  async takeOver(read: () => void): Promise<void> {
    if (this.isTakingOver) return
    this.isTakingOver = true
    await this.hold.takeOver()
    // The other tab's last words are on their way.
    await new Promise((resolve) => setTimeout(resolve, 300))
    this.isTakingOver = false
    read()
    this.here.value = true
  }

  close(): void {
    this.save()
    this.stopListening()
    this.hold.release()
  }
}
