import { signal } from '@preact/signals'
import type { ReaderEssay, ReaderEssayTopic } from '../../api/essays/essay'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { find, service } from '../../core/registry'
import { Switches } from '../sending/switches'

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
  private readonly switches = { like: this.switchesOf('like'), favorite: this.switchesOf('favorite') }

  constructor() {
    registerAccountReset({ order: AccountResetOrder.essaySession, name: 'essays', reset: () => this.reset() })
  }

  /** The server's own numbers take the place of all that was known. */
  remember(essay: ReaderEssay): void {
    const { essayId, topics, commentCount } = essay
    this.noteTopics(essayId, topics)
    for (const kind of ['like', 'favorite'] as const) {
      if (!this.switches[kind].isPending(essayId)) this.put(kind, essayId, marksOf(essay)[kind])
    }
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

  /** How many essays a topic has; null where no page has told. */
  essayCountOf = ({ key }: ReaderEssayTopic): number | null => this.topicCounts.get(key)?.count ?? null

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

  private async toggle(
    kind: Kind,
    essayId: string,
    now: EssayMark,
    save: (isOn: boolean) => Promise<EssayMark>,
  ): Promise<void> {
    if (essayId === '') return
    const isOn = !now.isOn
    await this.switches[kind].turn(essayId, now, {
      state: { isOn, count: Math.max(0, now.count + (isOn ? 1 : -1)) },
      save: () => save(isOn),
      read: async () => marksOf(await this.api.detail(essayId).ask())[kind],
    })
  }

  private switchesOf(kind: Kind): Switches<EssayMark> {
    return new Switches({
      source: 'EssaySession',
      name: `随笔${kind}写请求失败`,
      isOn: ({ isOn }) => isOn,
      show: (essayId, mark) => this.put(kind, essayId, mark),
    })
  }

  private put(kind: Kind, essayId: string, mark: EssayMark): void {
    this.marks[kind].value = new Map(this.marks[kind].peek()).set(essayId, mark)
  }

  private reset(): void {
    this.marks.like.value = this.marks.favorite.value = new Map()
    this.commentCounts.value = new Map()
    this.deleted.value = new Set()
    this.topics.clear()
    this.topicCounts.clear()
  }
}

const marksOf = ({ liked, likeCount, favorited, favoriteCount }: ReaderEssay): Readonly<Record<Kind, EssayMark>> => ({
  like: { isOn: liked, count: likeCount },
  favorite: { isOn: favorited, count: favoriteCount },
})

export const essaySession = service('EssaySession', () => new EssaySession())
