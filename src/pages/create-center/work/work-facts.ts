import { batch, computed, signal } from '@preact/signals'
import type { AuthorWork } from '../../../api/publishing/author-work'
import { pendingSummaries } from '../../../common/authoring/pending-part-store'
import { accountValue } from '../../../common/sending/account-value'
import { onChange } from '../../../core/on-change'
import { sameAccount } from '../../../core/present-account'
import { listenToLifecycle } from '../../../platform/app-lifecycle'
import { ContentTextLimits } from '../../../text/content-text-limits'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import type { VarnelInlineError } from '../../../text/inline-error'
import { textNow } from '../../../text/use-text'
import { isSameLocale, type WorkCore, wordsOf } from './work-core'

export const longestTitle = 500
export const longestSummary = 4000

interface Facts {
  readonly title: string
  readonly summary: string
  readonly locale: string | null
}

const factsOf = ({ title, creatorSummary: summary, sourceLocale: locale }: AuthorWork): Facts => ({
  title,
  summary,
  locale,
})

const isSameText = (a: string, b: string) => a.trim() === b.trim()

/**
 * Title, summary and language of a work under its author's hands. Where another device has changed something meanwhile, what
 * the author hasn't touched follows it; what they have stays, and they are told.
 */
export class WorkFacts {
  readonly title = signal('')
  readonly summary = signal('')
  readonly locale = signal<string | null>(null)
  /** As the server has them; null until it has told. */
  private readonly saved = signal<Facts | null>(null)
  /** On their way to the server. */
  private sent: Facts | null = null
  readonly isSaving = signal(false)
  /** Why the last change wasn't saved. */
  readonly error = signal<VarnelInlineError | null>(null)

  /** Changes of an author who was signed out before they could save them. */
  private readonly left

  constructor(private readonly core: WorkCore) {
    this.left = accountValue<{ readonly saved: Facts; readonly typed: Facts }>(`work_facts.${core.workId}`)
    const left = this.left.read()
    if (left) {
      this.saved.value = left.saved
      this.show(left.typed)
    }
    const isSameAccount = sameAccount()
    core.life.onClose(() => this.left.write(isSameAccount() ? null : this.unsaved()))
    core.life.onClose(listenToLifecycle({ paused: () => this.left.write(this.unsaved()) }))
    core.life.onClose(
      onChange(
        () => core.work.value,
        (work) => work && this.learn(factsOf(work)),
      ),
    )
    core.onLoaded(({ work }) => void this.sendPendingSummary(work))
  }

  private readonly changes = computed(() => {
    const saved = this.saved.value
    if (!saved) return {}
    const [title, summary, locale] = [this.title.value, this.summary.value, this.locale.value]
    return {
      ...(!isSameText(title, saved.title) && { title: title.trim() }),
      ...(!isSameText(summary, saved.summary) && { creatorSummary: summary.trim() }),
      ...(locale !== null && !isSameLocale(locale, saved.locale) && { sourceLocale: locale }),
    }
  })

  readonly isChanged = computed(() => Object.keys(this.changes.value).length > 0)

  readonly canSave = computed(() => {
    const { title, creatorSummary } = this.changes.value
    const isFit =
      (title === undefined || (title !== '' && ContentTextLimits.fits(this.title.value, longestTitle))) &&
      (creatorSummary === undefined || ContentTextLimits.fits(this.summary.value, longestSummary))
    const { canEdit, hasConflict } = this.core
    return canEdit.value && !hasConflict.value && this.isChanged.value && !this.isSaving.value && isFit
  })

  /** True when the server has it all; else `error` says why not, or the author has a conflict to look at. */
  save = async (): Promise<boolean> => {
    if (!this.canSave.peek()) return false
    this.isSaving.value = true
    this.error.value = null
    this.sent = this.typed()
    const sent = await this.core.change(this.changes.peek())
    this.sent = null
    this.isSaving.value = false
    if (sent.end === 'done') return true
    if (!this.core.hasConflict.peek()) {
      this.error.value = () => wordsOf(sent, textNow(VarnelCreatorWorkDetailPageText).saveFailed)
    }
    return false
  }

  private unsaved() {
    const saved = this.saved.peek()
    return saved && this.isChanged.peek() ? { saved, typed: this.typed() } : null
  }

  private show({ title, summary, locale }: Facts): void {
    this.title.value = title
    this.summary.value = summary
    this.locale.value = locale
  }

  private typed = (): Facts => ({
    title: this.title.peek(),
    summary: this.summary.peek(),
    locale: this.locale.peek(),
  })

  private learn(told: Facts): void {
    const [saved, typed, sent] = [this.saved.peek(), this.typed(), this.sent]
    const merge = <K extends keyof Facts>(key: K, isSame: (a: Facts[K], b: Facts[K]) => boolean): Facts[K] => {
      const mine = typed[key]
      if (!saved || isSame(mine, saved[key])) return told[key]
      const isNews = !isSame(told[key], saved[key]) && !(sent && isSame(told[key], sent[key]))
      if (isNews && !isSame(told[key], mine)) this.core.tellConflict()
      return mine
    }
    batch(() => {
      this.show({
        title: merge('title', isSameText),
        summary: merge('summary', isSameText),
        locale: merge('locale', isSameLocale),
      })
      this.saved.value = told
    })
  }

  /** A new work's summary may not have arrived with it. */
  private async sendPendingSummary(work: AuthorWork): Promise<void> {
    const { workId, canEdit, hasConflict } = this.core
    const pending = pendingSummaries.of(workId)
    if (pending === null) return
    if (work.creatorSummary.trim() !== '') return pendingSummaries.remove(workId)
    if (!canEdit.peek() || hasConflict.peek() || this.isChanged.peek() || this.isSaving.peek()) return
    this.isSaving.value = true
    const sent = await this.core.change({ creatorSummary: pending.trim() })
    this.isSaving.value = false
    if (sent.end === 'done') pendingSummaries.remove(workId)
  }
}
