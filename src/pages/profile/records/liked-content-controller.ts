import { computed, signal } from '@preact/signals'
import { readerCollectionApi } from '../../../api/collections/reader-collection-api'
import { readerParagraphCommentApi } from '../../../api/comments/reader-paragraph-comment-api'
import {
  type ReaderLikedItem,
  type ReaderLikedKind,
  readerLikedContentApi,
} from '../../../api/reader/reader-liked-content-api'
import { readerWorkApi } from '../../../api/works/reader-work-api'
import { onePage, PagedList } from '../../../common/lists/paged-list'
import { BooklistDetailArgs } from '../../../common/route-arguments/booklist-routes'
import { ReaderRouteArgs } from '../../../common/route-arguments/reader-route-args'
import { BookDetailArguments } from '../../../common/route-arguments/works-routes'
import { Switches } from '../../../common/sending/switches'
import { find } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { PageController } from '../../../navigation/page-controller'

interface Like {
  readonly liked: boolean
  readonly likeCount: number
}

/** Everything that others wrote and the reader likes. What is liked no more stays until the page is loaded anew. */
export class LikedContentController extends PageController {
  private readonly api = find(readerLikedContentApi)
  private readonly comments = find(readerParagraphCommentApi)
  readonly kind = signal<ReaderLikedKind>('chapter_comment')
  readonly search = signal('')
  readonly items = new PagedList(this.latest(), () => onePage(this.api.list()), keyOf)
  private readonly switches = new Switches<Like>({
    source: 'LikedContentController',
    name: '赞过的内容点赞失败',
    isOn: ({ liked }) => liked,
    show: (key, like) => this.items.update(key, (item) => ({ ...item, ...like })),
  })

  isWanted = (item: ReaderLikedItem): boolean => item.kind === this.kind.value && this.matches(item)

  readonly isSearching = computed(
    () => this.search.value.trim() !== '' && this.items.items.value.some(({ kind }) => kind === this.kind.value),
  )

  isLikePending = (item: ReaderLikedItem): boolean => this.switches.isPending(keyOf(item))

  toggleLike = (item: ReaderLikedItem): void => {
    const { kind, id, workId, collectionId, liked, likeCount } = item
    if (id === '') return
    const isWanted = !liked
    const save: Readonly<Record<ReaderLikedKind, () => Promise<Like>>> = {
      chapter_comment: () => this.comments.setChapterCommentLike(id, isWanted),
      paragraph_comment: () => this.comments.setParagraphCommentLike(id, isWanted),
      work_review: () => find(readerWorkApi).setReviewLike(workId, id, isWanted),
      collection_discussion_post: () => find(readerCollectionApi).toggleDiscussionLike(collectionId, id),
    }
    void this.switches.turn(
      keyOf(item),
      { liked, likeCount },
      {
        state: { liked: isWanted, likeCount: Math.max(0, likeCount + (isWanted ? 1 : -1)) },
        save: async () => {
          const answer = await save[kind!]()
          return { liked: answer.liked, likeCount: answer.likeCount }
        },
        read: () => this.readLike(item),
        flips: kind === 'collection_discussion_post',
      },
    )
  }

  /** Leads to where it was written. */
  open = ({ kind, id, workId, chapterId, paragraphIndex, collectionId }: ReaderLikedItem): void => {
    if (kind === 'collection_discussion_post') {
      if (collectionId)
        void navigator.push('/booklist-detail', new BooklistDetailArgs(collectionId, { discussionId: id }))
    } else if (kind === 'work_review') {
      if (workId) void navigator.push('/book-detail/reviews', new BookDetailArguments(workId))
    } else if (workId && chapterId) {
      const anchor = paragraphIndex === null ? undefined : { paragraphIndex, charStart: 0 }
      const place = kind === 'chapter_comment' ? { showComments: true } : { anchor }
      void navigator.push('/reader', new ReaderRouteArgs(workId, { chapterId, ...place }))
    }
  }

  private matches({ body, authorName, workTitle, chapterTitle, collectionTitle, curator }: ReaderLikedItem): boolean {
    const query = this.search.value.trim().toLowerCase()
    return [body, authorName, workTitle, chapterTitle, collectionTitle, curator].some((words) =>
      words.toLowerCase().includes(query),
    )
  }

  /** What isn't in the list is liked no more. */
  private async readLike(item: ReaderLikedItem): Promise<Like> {
    const found = (await this.api.list().ask()).find((other) => keyOf(other) === keyOf(item))
    return found ?? { liked: false, likeCount: Math.max(0, item.likeCount - Number(item.liked)) }
  }
}

const keyOf = ({ kind, id }: ReaderLikedItem): string => `${kind}:${id}`
