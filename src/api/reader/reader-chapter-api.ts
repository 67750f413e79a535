import { isJsonObject, jsonDoubleOrNull, jsonMap } from '../../core/json'
import type { Kept } from '../../core/latest'
import { int, list, type ModelOf, model, text } from '../../core/model'
import { find, findExisting, service } from '../../core/registry'
import { parseStoredJson } from '../../core/storage/stored-json'
import { ApiClient, asMap, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { HttpReply } from '../../net/http-answer-reading'
import { HttpAuthMode } from '../../net/http-auth-mode'
import { type HttpUtil, httpUtil } from '../../net/http-util'
import { queryParams } from '../../net/query-parameters'
import { responseCache } from '../../net/response-cache'
import { openingPath, openingPlace } from '../home/first-words'
import { ReaderWorkDetailResponse } from '../works/reader-work'
import { ReaderWorkTrialResponse } from '../works/reader-work-trial'
import { ReaderChapterResponse } from './chapter/chapter-response'
import {
  isFreshCopy,
  type ReaderContentCache,
  type ReaderContentCopy,
  type ReaderContentKey,
  readerContentCache,
} from './reader-content-cache'

/** In which text a chapter is asked for: its source, or a translation into the language that is named or set. */
export interface ReaderEdition {
  readonly mode: 'source' | null
  readonly locale: string | null
}

export interface ReaderProgressPosition {
  readonly workId: string
  readonly chapterId: string
  /** Characters of the chapter before the position. */
  readonly offset: number
  readonly progressRatio: number | null
  readonly locale: string | null
}

/** One of several translations of a chapter into one language. */
export const ReaderChapterTranslationCandidate = model({
  candidateId: text('candidate_id'),
  candidateNo: int('candidate_no'),
})
export interface ReaderChapterTranslationCandidate extends ModelOf<typeof ReaderChapterTranslationCandidate> {}

const open = { authMode: 'optionalToken' } as const

/** Works as they are read: chapters and the directory that leads to them, from the server or from the device. */
export class ReaderChapterApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'rate_limited',
    'rights_not_available',
  ])

  /** What was read in a copy: the directory of a long work takes as long to read as a page to show. */
  private readonly values = new WeakMap<ReaderContentCopy, unknown>()

  constructor(
    http: HttpUtil,
    private readonly cache: ReaderContentCache,
  ) {
    super(http)
  }

  async chapter(workId: string, chapterId: string, edition: ReaderEdition): Promise<ReaderChapterResponse> {
    const place = { workId, contentId: chapterId, edition: editionKey(edition) }
    const path = apiPath`/api/v1/reader/chapters/${chapterId}`
    return this.fetchContent(path, { ...edition }, place, ReaderChapterResponse, ({ isReadable }) => isReadable)
  }

  /** What the device has of a chapter. */
  async keptChapter(
    workId: string,
    chapterId: string,
    edition: ReaderEdition,
  ): Promise<Kept<ReaderChapterResponse> | null> {
    const place = { workId, contentId: chapterId, edition: editionKey(edition) }
    const kept = await this.readContent(place, ReaderChapterResponse)
    const isIt = kept?.value.chapterId === chapterId && kept.value.isReadable
    return isIt ? kept : null
  }

  /** The work with its directory, which stays on the device as long as its chapters. */
  work(workId: string, locale: string | null): Promise<ReaderWorkDetailResponse> {
    const path = apiPath`/api/v1/reader/works/${workId}`
    return this.fetchContent(path, { locale }, workPlace(workId, locale), ReaderWorkDetailResponse, () => true)
  }

  /** The newest copy on the device: of the directory, or of the answer that the work's own page was shown from. */
  async keptWork(workId: string, locale: string | null): Promise<Kept<ReaderWorkDetailResponse> | null> {
    const fromPage = this.read(apiPath`/api/v1/reader/works/${workId}`, ReaderWorkDetailResponse, {
      ...open,
      queryParameters: { locale },
    }).kept()
    const place = workPlace(workId, locale)
    // The page's answer lasts a day: after that the chapters can't be opened without a directory of their own.
    if (fromPage?.isFresh) {
      const copy = await this.cache.read(place)
      return { ...fromPage, isFresh: copy !== null && isFreshCopy(copy) }
    }
    // Chapters may have come out since.
    const kept = (await this.readContent(place, ReaderWorkDetailResponse)) ?? fromPage
    return kept && { ...kept, isFresh: false }
  }

  /** The opening of a work, as far as everybody may read it. */
  trial = (workId: string): Promise<ReaderWorkTrialResponse> =>
    this.fetchContent(
      openingPath(workId),
      {},
      openingPlace(workId),
      ReaderWorkTrialResponse,
      ({ hasParagraphs }) => hasParagraphs,
    )

  keptTrial = (workId: string): Promise<Kept<ReaderWorkTrialResponse> | null> =>
    this.readContent(openingPlace(workId), ReaderWorkTrialResponse)

  forgetChapter = (chapterId: string): void => void this.cache.removeContent(chapterId)

  /** After the reader's access to a work has changed. */
  forgetWork = (workId: string): void => {
    void this.cache.removeWork(workId)
    findExisting(responseCache)?.dropFor(apiPath`/api/v1/reader/works/${workId}`)
  }

  /**
   * Sent even while the page closes: that is when the last place is saved. Returns how far that is in the work as the
   * server reckons, where it says so.
   */
  saveProgress({ workId, chapterId, offset, progressRatio, locale }: ReaderProgressPosition): Promise<number | null> {
    const data = {
      work_id: workId,
      chapter_id: chapterId,
      offset,
      ...(progressRatio === null ? {} : { progress_ratio: progressRatio }),
      ...(locale === null ? {} : { locale }),
    }
    const options = { authMode: HttpAuthMode.requiredToken, keepalive: true, leavesKept: true, data }
    return this.request(
      (http) => http.post('/api/v1/reader/progress', options),
      (answer) => jsonDoubleOrNull(jsonMap(answer), 'progress_ratio'),
    )
  }

  translationCandidates = (chapterId: string, locale: string | null) =>
    this.read(
      apiPath`/api/v1/reader/chapters/${chapterId}/translation-candidates`,
      list('candidates', ReaderChapterTranslationCandidate, ({ candidateId }) => candidateId !== ''),
      { ...open, queryParameters: { locale } },
    )

  chooseTranslation = (chapterId: string, candidateId: string, locale: string): Promise<void> =>
    this.write('PUT', apiPath`/api/v1/reader/chapters/${chapterId}/translation-choice`, null, {
      data: { ...(locale === '' ? {} : { locale }), candidate_id: candidateId },
    })

  private fetchContent<T>(
    path: string,
    query: Readonly<Record<string, string | null>>,
    place: ReaderContentKey,
    parse: (map: Readonly<Record<string, unknown>>) => T,
    isWorthKeeping: (value: T) => boolean,
  ): Promise<T> {
    let reply: HttpReply | null = null
    return this.request(
      async (http) => {
        reply = await http.getReply(path, { ...open, queryParameters: queryParams(query) })
        return reply.data
      },
      (data) => {
        const map = asMap(data)
        const value = parse(map)
        // The response cache may have stood in for an unreachable server: that copy is no newer than ours.
        if (reply && !HttpReply.isStandIn(reply) && isWorthKeeping(value)) {
          const copy = this.cache.write(place, JSON.stringify(map), { persist: HttpReply.offlineStorable(reply) })
          if (copy) this.values.set(copy, value)
        }
        return value
      },
    )
  }

  private async readContent<T>(
    place: ReaderContentKey,
    parse: (map: Readonly<Record<string, unknown>>) => T,
  ): Promise<Kept<T> | null> {
    const copy = await this.cache.read(place)
    if (!copy) return null
    const [savedAt, isFresh] = [new Date(copy.savedAt), isFreshCopy(copy)]
    const known = this.values.get(copy) as T | undefined
    if (known) return { value: known, savedAt, isFresh }
    const map = parseStoredJson(copy.json)
    if (!isJsonObject(map)) {
      void this.cache.removeContent(place.contentId)
      return null
    }
    const value = parse(map)
    this.values.set(copy, value)
    return { value, savedAt, isFresh }
  }
}

const editionKey = ({ mode, locale }: ReaderEdition) => mode ?? (locale || 'auto')

const workPlace = (workId: string, locale: string | null): ReaderContentKey => ({
  workId,
  contentId: 'directory',
  edition: locale || 'auto',
})

export const readerChapterApi = service(
  'ReaderChapterApi',
  () => new ReaderChapterApi(find(httpUtil), find(readerContentCache)),
)
