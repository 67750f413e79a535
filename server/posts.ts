import type { Account } from './accounts'
import { type ReviewState, reviewStateOf } from './moderation'
import { Refusal } from './refusal'

export const postKinds = [
  'paragraph_comment',
  'chapter_comment',
  'work_comment',
  'collection_discussion_post',
  'essay_comment',
] as const
export type PostKind = (typeof postKinds)[number]

/** Whatever a reader writes under something: a comment, a review, a post of a discussion, or a reply to one. */
export interface Post {
  readonly id: string
  readonly kind: PostKind
  /** What it stands under: the chapter, work, booklist or essay. */
  readonly place: string
  readonly paragraphIndex?: number
  /** What became of that paragraph; one that is gone has no number any more. */
  readonly textSince?: 'changed' | 'gone'
  /** The first post of the thread, for a reply. */
  readonly parentId?: string
  /** The reply that this one answers. */
  readonly replyToId?: string
  readonly userId: string
  readonly body: string
  readonly locale: string
  readonly createdAt: string
  readonly editedAt?: string
  readonly status: ReviewState
  /** New words of a published post that have not been let through; others still see the old ones. */
  readonly change?: { readonly body: string; readonly status: ReviewState }
  /** Of a review. */
  readonly stars?: number
  /** Its first line is a title. */
  readonly hasTitle?: boolean
  /** Likes of readers whom nobody knows by name. */
  readonly likes: number
}

export type NewPost = Pick<Post, 'kind' | 'place' | 'body'> & Partial<Omit<Post, 'status' | 'userId' | 'locale'>>

/** All that is written under anything. What has not been let through is in no list but that of who wrote it. */
export class Posts {
  private readonly posts = new Map<PostKind, readonly Post[]>()
  /** How much is said of each work and chapter; counted when it is first asked for. */
  private counts: Map<string, number> | null = null
  /** Since when somebody likes a post, or that they don't any more; by account and post. */
  private readonly likes = new Map<string, { readonly account: Account; readonly since: string | null }>()

  constructor(
    /** What there is from the start; made for a kind when it is first asked for. */
    private readonly first: (kind: PostKind) => readonly Post[],
    /** Whether the reader wants to see nothing of that user. */
    private readonly isBlocked: (reader: Account, userId: string) => boolean,
    /** Whether an account liked a post before the server started. */
    private readonly wasLiked: (account: Account, post: Post) => boolean,
  ) {}

  of(kind: PostKind): readonly Post[] {
    const posts = this.posts.get(kind) ?? this.first(kind)
    this.posts.set(kind, posts)
    return posts
  }

  /** The posts under something, the newest first. */
  under = (kind: PostKind, place: string, reader: Account | null): readonly Post[] =>
    this.of(kind)
      .filter((post) => post.place === place && !post.parentId && this.isVisible(post, reader))
      .sort((a, b) => b.createdAt.localeCompare(a.createdAt))

  /** The replies to a post, the oldest first. */
  repliesTo = ({ id, kind }: Pick<Post, 'id' | 'kind'>, reader: Account | null): readonly Post[] =>
    this.of(kind)
      .filter((post) => post.parentId === id && this.isVisible(post, reader))
      .sort((a, b) => a.createdAt.localeCompare(b.createdAt))

  byId(id: string): Post | null {
    for (const kind of postKinds) {
      const post = this.of(kind).find((it) => it.id === id)
      if (post) return post
    }
    return null
  }

  add(account: Account, post: NewPost): Post {
    const { userId, defaultLocale: locale } = account
    const isAnsweredGone = post.replyToId && !this.of(post.kind).some(({ id }) => id === post.replyToId)
    if (isAnsweredGone) throw new Refusal(404, 'not_found')
    const createdAt = new Date().toISOString()
    const added = {
      id: crypto.randomUUID(),
      likes: 0,
      ...post,
      userId,
      locale,
      createdAt,
      status: reviewStateOf(post.body),
    }
    this.posts.set(post.kind, [...this.of(post.kind), added])
    this.count(added, 1)
    return added
  }

  /** How many reviews and comments stand under a work and its chapters. */
  countUnder(places: readonly string[]): number {
    if (!this.counts) {
      this.counts = new Map()
      for (const kind of ['work_comment', 'chapter_comment'] as const) {
        for (const post of this.of(kind)) this.count(post, 1)
      }
    }
    const { counts } = this
    return places.reduce((sum, place) => sum + (counts.get(place) ?? 0), 0)
  }

  private count({ kind, place, parentId, status }: Post, change: 1 | -1): void {
    const isOfWork = kind === 'work_comment' || kind === 'chapter_comment'
    if (!this.counts || !isOfWork || parentId || status !== 'published') return
    this.counts.set(place, (this.counts.get(place) ?? 0) + change)
  }

  /** Returns the post as its writer now sees it. */
  edit(post: Post, body: string): Post {
    const status = reviewStateOf(body)
    const edited = { ...post, body, editedAt: new Date().toISOString(), status, change: undefined }
    const isHeldBack = post.status === 'published' && status !== 'published'
    const kept = isHeldBack ? { ...post, change: { body, status } } : edited
    this.posts.set(
      post.kind,
      this.of(post.kind).map((it) => (it.id === post.id ? kept : it)),
    )
    return edited
  }

  /** What somebody wrote that nobody else sees, the newest first. */
  heldBack = ({ userId }: Account, kind: PostKind, place?: string): readonly Post[] =>
    this.of(kind)
      .filter((post) => post.userId === userId && (!place || post.place === place))
      .filter(({ status, change }) => status !== 'published' || change)
      .sort((a, b) => b.createdAt.localeCompare(a.createdAt))

  /** A thread goes with its first post. */
  remove(removed: Post): void {
    const { id, kind } = removed
    this.count(removed, -1)
    this.posts.set(
      kind,
      this.of(kind).filter((post) => post.id !== id && post.parentId !== id),
    )
  }

  setLiked(account: Account, { id }: Post, liked: boolean): void {
    this.likes.set(`${account.userId} ${id}`, { account, since: liked ? new Date().toISOString() : null })
  }

  /** Since when, for what the account likes. */
  private likedSince(account: Account, post: Post): string | null {
    const changed = this.likes.get(`${account.userId} ${post.id}`)
    if (changed) return changed.since
    return this.wasLiked(account, post) ? post.createdAt : null
  }

  isLikedBy = (account: Account | null, post: Post): boolean => !!account && this.likedSince(account, post) !== null

  likesOf(post: Post): number {
    const changed = [...this.likes].filter(([key]) => key.endsWith(` ${post.id}`)).map(([, change]) => change)
    const change = ({ account, since }: (typeof changed)[number]) =>
      Number(since !== null) - Number(this.wasLiked(account, post))
    return changed.reduce((sum, it) => sum + change(it), post.likes)
  }

  /** What an account likes and since when, the newest first. */
  likedBy(account: Account): readonly { readonly post: Post; readonly likedAt: string }[] {
    return postKinds
      .flatMap((kind) => this.of(kind))
      .flatMap((post) => {
        const likedAt = this.likedSince(account, post)
        return likedAt ? { post, likedAt } : []
      })
      .sort((a, b) => b.likedAt.localeCompare(a.likedAt))
  }

  private isVisible({ status, userId }: Post, reader: Account | null): boolean {
    return status === 'published' && !(reader && this.isBlocked(reader, userId))
  }
}
