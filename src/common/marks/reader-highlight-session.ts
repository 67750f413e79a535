import { computed, type ReadonlySignal, signal, untracked } from '@preact/signals'
import type { ReaderAnnotationScope } from '../../api/reader/annotation-scope'
import {
  ReaderHighlight,
  ReaderHighlightCreateRequest,
  type ReaderHighlightUpdateRequest,
} from '../../api/reader/highlight'
import { readerHighlightApi } from '../../api/reader/reader-highlight-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { developerLog } from '../../core/developer-log'
import { onChange } from '../../core/on-change'
import { find, service } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { onceMoreOnDeadlock } from '../../net/once-more-on-deadlock'
import { type Sent, sendAgain, sendOnce, untilGone } from '../../net/sent'
import { betterMoment } from '../../platform/better-moment'
import { asFailure, type Failure } from '../../platform/failure'
import { VarnelReaderHighlightText } from '../../text/groups/reader/highlight-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { hasFields, KeptRequests } from '../sending/kept-requests'
import { HighlightFeed } from './highlight-feed'
import { byHighlightPlace, HighlightStore, isSameHighlight } from './highlight-store'

type Highlights = readonly ReaderHighlight[]
/** All that one selection makes. */
type Selection = readonly ReaderHighlightCreateRequest[]

const done: Sent<unknown> = { end: 'done', answer: null }

/** Between two questions how things stand, in milliseconds. */
const pause = 30_000

/**
 * All highlights of the signed-in reader, the same on every page that shows them. Lives as long as the app. What the
 * reader does shows at once, and goes back when the server refuses it. New highlights wait on the device until the server
 * has them, also over a restart.
 */
export class ReaderHighlightSession {
  private readonly api = find(readerHighlightApi)
  private readonly store = new HighlightStore()
  private readonly revisionSignal = signal(0)
  /** Places that were written back, as id and version of the text; each once. */
  private readonly written = new Set<string>()
  private readonly writtenAgain = new Set<string>()
  private readonly made: KeptRequests<Selection, Highlights>
  readonly feed = new HighlightFeed(this.store)

  constructor() {
    registerAccountReset({ order: AccountResetOrder.readerHighlightSession, name: 'highlights', reset: this.reset })
    this.made = new KeptRequests<Selection, Highlights>('highlights', {
      isKnown: (request) => Array.isArray(request) && request.every(hasFields<Selection[0]>({ clientId: 'string' })),
      send: this.make,
      onSettled: ({ end }) => {
        if (end !== 'done') VarnelToast.show(textNow(VarnelReaderHighlightText).saveFailed)
      },
      isFree: true,
    })
  }

  /** Those that the server doesn't know yet. */
  private readonly unsaved = computed(() =>
    this.made.all.value.flatMap(({ request, since }) =>
      request.map((one) => ReaderHighlightCreateRequest.toLocalHighlight(one, new Date(since))),
    ),
  )

  /** Rises with every change that the reader has made, for pages that keep lists of their own. */
  get revision(): ReadonlySignal<number> {
    return this.revisionSignal
  }

  /** Null while nothing is known. */
  of = ({ key }: ReaderAnnotationScope): Highlights | null => this.known(key)
  /** Whether the server's whole list has been here. */
  hasLoaded = ({ key }: ReaderAnnotationScope): boolean => this.store.loads.hasLoaded(key)
  isLoading = ({ key }: ReaderAnnotationScope): boolean => this.store.loads.isLoading(key)
  failureOf = ({ key }: ReaderAnnotationScope): Failure | null => this.store.loads.failureOf(key)

  /** Those of one chapter or unit, in reading order. */
  within = (scope: ReaderAnnotationScope, containerId: string): Highlights =>
    (this.of(scope) ?? []).filter((it) => it.containerId === containerId).sort(byHighlightPlace)

  /** All that one selection made, in reading order. */
  group = (highlight: ReaderHighlight): Highlights => {
    const isMember = (other: ReaderHighlight) =>
      highlight.groupId === null ? isSameHighlight(other, highlight) : other.groupId === highlight.groupId
    const members = (this.known(highlight.ownerKey) ?? []).filter(isMember).sort(byHighlightPlace)
    return members.length > 0 ? members : [highlight]
  }

  /** Makes all highlights of one selection, or none. Unknown: they are kept, and sent when the line is better. */
  readonly create = async (requests: Selection): Promise<Sent<Highlights>> => {
    const [first] = requests
    return (first && (await this.made.run(first.clientId, requests))) ?? { end: 'done', answer: [] }
  }

  /** The note of a group lies on its first highlight. An empty one takes it away. */
  readonly updateNote = (highlight: ReaderHighlight, noteBody: string): Promise<Sent<unknown>> =>
    this.changeAll(highlight, (group) => group.slice(0, 1), { noteBody })

  readonly updateColor = (highlight: ReaderHighlight, colorKey: string): Promise<Sent<unknown>> =>
    this.changeAll(highlight, (group) => group.filter((member) => member.colorKey !== colorKey), { colorKey })

  /** Deletes the whole group, but for what the server doesn't know yet. */
  readonly deleteGroup = async (highlight: ReaderHighlight): Promise<Sent<unknown>> => {
    const key = highlight.ownerKey
    const left = this.group(highlight).filter((member) => !member.isLocal)
    if (left.length === 0) return done
    const isCurrent = this.store.loads.guard()
    this.store.remove(key, left)
    for (const { highlightId } of [...left]) {
      const sent = await sendAgain(untilGone(() => this.api.delete(highlightId)))
      if (!isCurrent(key)) return sent
      if (sent.end !== 'done') {
        if (sent.end === 'refused') this.store.add(key, left)
        else void this.learn(highlight)
        return sent
      }
      left.shift()
    }
    this.revisionSignal.value++
    return done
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
      await betterMoment(3000)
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

  private known(key: string): Highlights | null {
    const list = this.store.of(key)
    const isUnknown = (one: ReaderHighlight) => !list?.some((other) => isSameHighlight(one, other))
    const unsaved = this.unsaved.value.filter((one) => one.ownerKey === key && isUnknown(one))
    return unsaved.length > 0 ? [...(list ?? []), ...unsaved] : list
  }

  /** The same requests again make nothing twice, so a lost answer costs nothing. */
  private readonly make = async (requests: Selection): Promise<Highlights> => {
    const isCurrent = this.store.loads.guard()
    const made: ReaderHighlight[] = []
    for (const request of requests) {
      const sent = await sendOnce(() => onceMoreOnDeadlock(() => this.api.create(request)))
      if (sent.end !== 'done') {
        if (sent.end === 'refused') for (const { highlightId } of made) void this.takeBack(highlightId)
        throw sent.failure
      }
      made.push(sent.answer)
    }
    const scope = ReaderHighlightCreateRequest.scope(requests[0]!)
    if (isCurrent(scope.key)) {
      this.store.add(scope.key, made)
      this.revisionSignal.value++
      void this.feed.ensure(scope)
    }
    return made
  }

  private async takeBack(highlightId: string): Promise<void> {
    const sent = await sendAgain(untilGone(() => this.api.delete(highlightId)))
    if (sent.end !== 'done') developerLog('ReaderHighlightSession', '划线撤回失败', sent.failure)
  }

  private async changeAll(
    highlight: ReaderHighlight,
    pick: (group: Highlights) => Highlights,
    change: { readonly noteBody: string } | { readonly colorKey: string },
  ): Promise<Sent<unknown>> {
    const key = highlight.ownerKey
    const isCurrent = this.store.loads.guard()
    await this.whenSaved(highlight)
    for (const member of pick(this.group(highlight))) {
      if (!isCurrent(key)) return done
      this.store.add(key, [ReaderHighlight.with(member, change)])
      const sent = await sendAgain(() => this.api.update(member.highlightId, change))
      if (!isCurrent(key)) return sent
      if (sent.end === 'done') this.store.add(key, [sent.answer])
      else if (sent.end === 'refused') this.store.add(key, [member])
      else void this.learn(highlight)
      if (sent.end !== 'done') return sent
    }
    if (isCurrent(key)) this.revisionSignal.value++
    return done
  }

  /** What was written on a new highlight waits until the server knows that. */
  private whenSaved(highlight: ReaderHighlight): Promise<void> {
    const isWaiting = () => this.unsaved.value.some((one) => isSameHighlight(one, highlight))
    if (!untracked(isWaiting)) return Promise.resolve()
    return new Promise((resolve) => {
      const stop = onChange(isWaiting, () => {
        stop()
        resolve()
      })
    })
  }

  /** Nobody knows what the server has made of a change: asks until it says how things stand. */
  private async learn(highlight: ReaderHighlight): Promise<void> {
    const scope = ReaderHighlightCreateRequest.scope(highlight)
    const isCurrent = this.store.loads.guard()
    do {
      await betterMoment(pause)
      if (isCurrent(scope.key)) await this.feed.ensure(scope, { force: true })
    } while (isCurrent(scope.key) && this.failureOf(scope))
  }
}

const anchorKey = (highlightId: string, sourceVersion: number | null) => `${highlightId}@${sourceVersion ?? ''}`

export const readerHighlightSession = service('ReaderHighlightSession', () => new ReaderHighlightSession())
