import { type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderAnnotationScope } from '../../api/reader/annotation-scope'
import {
  ReaderHighlight,
  ReaderHighlightCreateRequest,
  type ReaderHighlightUpdateRequest,
} from '../../api/reader/highlight'
import { readerHighlightApi } from '../../api/reader/reader-highlight-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { developerLog } from '../../core/developer-log'
import { find, service } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { asFailure, Failure } from '../../platform/failure'
import { HighlightFeed } from './highlight-feed'
import { byHighlightPlace, HighlightStore } from './highlight-store'

type Highlights = readonly ReaderHighlight[]

/** The server doesn't know the highlight yet, so it can't change it. */
export class HighlightNotSaved extends Failure {}

const mostAttempts = 3

/**
 * All highlights of the signed-in reader, the same on every page that shows them. Lives as long as the app. What the
 * reader does shows at once; when the server refuses it, the state before comes back and the failure is thrown.
 */
export class ReaderHighlightSession {
  private readonly api = find(readerHighlightApi)
  private readonly store = new HighlightStore()
  private readonly revisionSignal = signal(0)
  /** Places that were written back, as id and version of the text; each once. */
  private readonly written = new Set<string>()
  private readonly writtenAgain = new Set<string>()
  readonly feed = new HighlightFeed(this.store)

  constructor(private readonly retryDelay = 600) {
    registerAccountReset({ order: AccountResetOrder.readerHighlightSession, name: 'highlights', reset: this.reset })
  }

  /** Rises with every change that the reader has made, for pages that keep lists of their own. */
  get revision(): ReadonlySignal<number> {
    return this.revisionSignal
  }

  /** Null while nothing is known. */
  of = ({ key }: ReaderAnnotationScope): Highlights | null => this.store.of(key)
  isLoading = ({ key }: ReaderAnnotationScope): boolean => this.store.loads.isLoading(key)
  failureOf = ({ key }: ReaderAnnotationScope): Failure | null => this.store.loads.failureOf(key)

  /** Those of one chapter or unit, in reading order. */
  within = (scope: ReaderAnnotationScope, containerId: string): Highlights =>
    (this.of(scope) ?? []).filter((it) => it.containerId === containerId).sort(byHighlightPlace)

  group = (highlight: ReaderHighlight): Highlights => this.store.group(highlight)

  /** Makes all highlights of one selection, or none. */
  readonly create = async (requests: readonly ReaderHighlightCreateRequest[]): Promise<Highlights> => {
    const [first] = requests
    if (!first) return []
    const scope = ReaderHighlightCreateRequest.scope(first)
    const isCurrent = this.store.loads.guard()
    const now = new Date()
    const local = requests.map((request) => ReaderHighlightCreateRequest.toLocalHighlight(request, now))
    const created: ReaderHighlight[] = []
    this.store.add(scope.key, local)
    try {
      for (const request of requests) {
        const highlight = await this.send(request)
        if (!isCurrent(scope.key)) return created
        created.push(highlight)
        this.store.add(scope.key, [highlight])
      }
    } catch (thrown) {
      if (isCurrent(scope.key)) this.takeBack(scope, [...local, ...created])
      throw thrown
    }
    void this.feed.ensure(scope)
    this.revisionSignal.value++
    return created
  }

  /** The note of a group lies on its first highlight. An empty one takes it away. */
  readonly updateNote = (highlight: ReaderHighlight, noteBody: string): Promise<void> =>
    this.changeAll(highlight, this.group(highlight).slice(0, 1), { noteBody })

  readonly updateColor = (highlight: ReaderHighlight, colorKey: string): Promise<void> =>
    this.changeAll(
      highlight,
      this.group(highlight).filter((member) => member.colorKey !== colorKey),
      { colorKey },
    )

  /** Deletes the whole group, but for what the server doesn't know yet. */
  readonly deleteGroup = async (highlight: ReaderHighlight): Promise<void> => {
    const key = highlight.ownerKey
    const left = this.group(highlight).filter((member) => !member.isLocal)
    if (left.length === 0) return
    const isCurrent = this.store.loads.guard()
    this.store.remove(key, left)
    try {
      for (const member of [...left]) {
        await this.delete(member)
        left.shift()
      }
    } catch (thrown) {
      if (isCurrent(key)) this.store.add(key, left)
      throw thrown
    }
    if (isCurrent(key)) this.revisionSignal.value++
  }

  /**
   * Tells the server where a highlight now stands in a changed text, once for each version. Throws only when the text has
   * changed again: then it has to be loaded anew.
   */
  readonly writeAnchor = async (highlight: ReaderHighlight, place: ReaderHighlightUpdateRequest): Promise<void> => {
    const { highlightId } = highlight
    const owner = highlight.ownerKey
    const key = anchorKey(highlightId, place.sourceVersion ?? null)
    if (highlight.isLocal || this.written.has(key)) return
    this.written.add(key)
    const isCurrent = this.store.loads.guard()
    try {
      const saved = await this.api.update(highlightId, place)
      if (isCurrent(owner)) this.store.apply(saved)
    } catch (thrown) {
      const failure = asFailure(thrown)
      developerLog('ReaderHighlightSession', '划线锚点回写失败', failure)
      if (!(failure instanceof BackendApiError)) return
      if (failure.isChapterSourceChanged) throw failure
      if (!(failure.isChapterSourceUpdating || failure.isDeadlock) || this.writtenAgain.has(key)) return
      this.writtenAgain.add(key)
      await wait(this.retryDelay * 5)
      this.written.delete(key)
      if (isCurrent(owner)) await this.writeAnchor(highlight, place)
    }
  }

  /** The reader has lost the right to a book. */
  evict = ({ key }: ReaderAnnotationScope): void => {
    this.store.forget(key)
    this.revisionSignal.value++
  }

  private readonly reset = () => {
    this.store.loads.reset()
    this.store.clear()
    this.feed.reset()
    this.written.clear()
    this.writtenAgain.clear()
    this.revisionSignal.value++
  }

  /** The same request again makes nothing twice, so a lost answer costs nothing. */
  private async send(request: ReaderHighlightCreateRequest): Promise<ReaderHighlight> {
    for (let attempt = 1; ; attempt++) {
      try {
        return await this.api.create(request)
      } catch (thrown) {
        if (!(thrown instanceof BackendApiError) || attempt === mostAttempts || !isTransient(thrown)) throw thrown
        await wait(this.retryDelay * attempt)
      }
    }
  }

  private takeBack({ key }: ReaderAnnotationScope, records: Highlights) {
    const clientIds = new Set(records.map(({ clientId }) => clientId))
    // The server may have saved a highlight although its answer got lost; a sync has then brought it.
    const known = (this.store.of(key) ?? []).filter(({ clientId }) => clientIds.has(clientId))
    const saved = new Map([...records, ...known].map((record) => [record.highlightId, record]))
    this.store.remove(key, records)
    for (const highlight of saved.values()) {
      if (highlight.isLocal) continue
      this.delete(highlight).catch((thrown) =>
        developerLog('ReaderHighlightSession', '划线撤回失败', asFailure(thrown)),
      )
    }
  }

  private async changeAll(
    highlight: ReaderHighlight,
    members: Highlights,
    change: { readonly noteBody: string } | { readonly colorKey: string },
  ): Promise<void> {
    const key = highlight.ownerKey
    const isCurrent = this.store.loads.guard()
    for (const member of members) {
      if (!isCurrent(key)) return
      if (member.isLocal) throw new HighlightNotSaved('划线还在保存，不能修改')
      this.store.add(key, [ReaderHighlight.with(member, change)])
      try {
        const saved = await this.api.update(member.highlightId, change)
        if (isCurrent(key)) this.store.add(key, [saved])
      } catch (thrown) {
        if (isCurrent(key)) this.store.add(key, [member])
        throw thrown
      }
    }
    if (members.length > 0 && isCurrent(key)) this.revisionSignal.value++
  }

  /** What is gone already, for instance since the answer to a first try got lost, is deleted all the same. */
  private async delete({ highlightId }: ReaderHighlight): Promise<void> {
    try {
      await this.api.delete(highlightId)
    } catch (thrown) {
      if (!(thrown instanceof BackendApiError && thrown.code === 'not_found')) throw thrown
    }
  }
}

const anchorKey = (highlightId: string, sourceVersion: number | null) => `${highlightId}@${sourceVersion ?? ''}`

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

const isTransient = ({ httpStatus, isDeadlock }: BackendApiError) =>
  !httpStatus || httpStatus === 429 || httpStatus >= 500 || isDeadlock

export const readerHighlightSession = service('ReaderHighlightSession', () => new ReaderHighlightSession())
