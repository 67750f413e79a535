import { signal } from '@preact/signals'
import type { ReaderEssay, ReaderEssayTopic } from '../../api/essays/essay'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { developerLog } from '../../core/developer-log'
import { find, service } from '../../core/registry'
import { asFailure } from '../../platform/failure'

/** Whether the reader has set a mark on an essay, and how many readers have. */
export interface EssayMark {
  readonly isOn: boolean
  readonly count: number
}

type Marks = ReadonlyMap<string, EssayMark>
type Kind = 'like' | 'favorite'

/**
 * What this device knows of essays beyond a single answer: likes, favourites, counts, and what was deleted. Pages hand in what
 * their own answer says, which counts as long as nothing newer is known.
 */
export class EssaySession {
  private readonly api = find(readerEssayApi)
  private readonly marks = { like: signal<Marks>(new Map()), favorite: signal<Marks>(new Map()) }
  private readonly commentCounts = signal<ReadonlyMap<string, number>>(new Map())
  private readonly deleted = signal<ReadonlySet<string>>(new Set())
  private readonly topics = new Map<string, readonly ReaderEssayTopic[]>()
  private readonly topicCounts = new Map<string, { readonly topic: ReaderEssayTopic; readonly count: number }>()
  private readonly underWay = new Set<string>()
  private generation = 0

  constructor() {
    registerAccountReset({ order: AccountResetOrder.essaySession, name: 'essays', reset: () => this.reset() })
  }

  /** The server's own numbers take the place of all that was known. */
  remember({ essayId, topics, likeCount, liked, favoriteCount, favorited, commentCount }: ReaderEssay): void {
    this.noteTopics(essayId, topics)
    this.put('like', essayId, { isOn: liked, count: likeCount })
    this.put('favorite', essayId, { isOn: favorited, count: favoriteCount })
    this.setCommentCount(essayId, commentCount)
  }

  like = (essayId: string, known: EssayMark): EssayMark => this.marks.like.value.get(essayId) ?? known
  favorite = (essayId: string, known: EssayMark): EssayMark => this.marks.favorite.value.get(essayId) ?? known
  commentCount = (essayId: string, known: number): number => this.commentCounts.value.get(essayId) ?? known

  setCommentCount(essayId: string, count: number): void {
    this.commentCounts.value = new Map(this.commentCounts.peek()).set(essayId, Math.max(0, count))
  }

  toggleLike = (essayId: string, known: EssayMark): Promise<void> =>
    this.toggle('like', essayId, this.like(essayId, known), async (isOn) => {
      const { liked, likeCount } = await this.api.setLiked(essayId, isOn)
      return { isOn: liked, count: likeCount }
    })

  toggleFavorite = (essayId: string, known: EssayMark): Promise<void> =>
    this.toggle('favorite', essayId, this.favorite(essayId, known), async (isOn) => {
      const { favorited, favoriteCount } = await this.api.setFavorited(essayId, isOn)
      return { isOn: favorited, count: favoriteCount }
    })

  markDeleted(essayId: string): void {
    this.deleted.value = new Set([...this.deleted.peek(), essayId])
  }

  isDeleted = (essayId: string): boolean => this.deleted.value.has(essayId)

  noteTopics(essayId: string, topics: readonly ReaderEssayTopic[]): void {
    if (essayId !== '') this.topics.set(essayId, topics)
  }

  noteTopicCount(topic: ReaderEssayTopic, count: number): void {
    if (topic.key !== '' && count > 0) this.topicCounts.set(topic.key, { topic, count })
  }

  /** The topics that the reader has come across, the commonest first. */
  seenTopics(): readonly { readonly topic: ReaderEssayTopic; readonly count: number }[] {
    const seen = new Map<string, { topic: ReaderEssayTopic; count: number }>()
    for (const topic of [...this.topics.values()].flat()) {
      seen.set(topic.key, { topic, count: (seen.get(topic.key)?.count ?? 0) + 1 })
    }
    for (const [key, noted] of this.topicCounts) {
      if (noted.count > (seen.get(key)?.count ?? 0)) seen.set(key, noted)
    }
    return [...seen.values()].sort((a, b) => b.count - a.count)
  }

  /** Shows the reader's wish at once, and what the server made of it later. */
  private async toggle(kind: Kind, essayId: string, now: EssayMark, save: (isOn: boolean) => Promise<EssayMark>) {
    const key = `${kind}:${essayId}`
    if (essayId === '' || this.underWay.has(key)) return
    this.underWay.add(key)
    const { generation } = this
    const before = this.marks[kind].peek().get(essayId)
    const isOn = !now.isOn
    this.put(kind, essayId, { isOn, count: Math.max(0, now.count + (isOn ? 1 : -1)) })
    try {
      const saved = await save(isOn)
      if (generation === this.generation) this.put(kind, essayId, saved)
    } catch (thrown) {
      developerLog('EssaySession', `随笔${kind}写请求失败：${essayId}`, asFailure(thrown))
      if (generation === this.generation) this.put(kind, essayId, before)
    } finally {
      if (generation === this.generation) this.underWay.delete(key)
    }
  }

  private put(kind: Kind, essayId: string, mark: EssayMark | undefined): void {
    const marks = new Map(this.marks[kind].peek())
    if (mark) marks.set(essayId, mark)
    else marks.delete(essayId)
    this.marks[kind].value = marks
  }

  private reset(): void {
    this.generation++
    this.marks.like.value = this.marks.favorite.value = new Map()
    this.commentCounts.value = new Map()
    this.deleted.value = new Set()
    this.topics.clear()
    this.topicCounts.clear()
    this.underWay.clear()
  }
}

export const essaySession = service('EssaySession', () => new EssaySession())
