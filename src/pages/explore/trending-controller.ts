import { signal } from '@preact/signals'
import { exploreApi } from '../../api/explore/explore-api'
import { onePage, PagedList } from '../../common/lists/paged-list'
import { readAs } from '../../core/latest'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import type { DiscussionPosts } from './discussion-posts'
import { ExploreBanners } from './explore-banners'

export const trendingBoards = ['overall', 'rising', 'works'] as const
export type TrendingBoard = (typeof trendingBoards)[number]

/** The section that shows what everybody talks about, on three boards. Each is loaded when it is first opened. */
export class TrendingController extends PageController {
  private readonly api = find(exploreApi)
  readonly banners = new ExploreBanners(this.latest(), 'explore_trending')
  private readonly options = { startsLater: true, alongside: () => this.banners.load() }
  readonly board = signal<TrendingBoard>('overall')
  readonly posts = { overall: this.postBoard('overall'), rising: this.postBoard('rising') }
  readonly works = new PagedList(
    this.latest(),
    () => onePage(readAs(this.api.rankings({ board: 'discussed', limit: 10 }), ({ items }) => items)),
    ({ work }) => work.workId,
    this.options,
  )

  private readonly opened = new Set<TrendingBoard>()

  constructor(readonly reactions: DiscussionPosts) {
    super()
  }

  /** Loads what the reader sees now, the first time; after a failure again. */
  start = (): void => {
    const board = this.board.peek()
    const list = board === 'works' ? this.works : this.posts[board]
    if (this.opened.has(board) && list.failure.peek() === null) return
    this.opened.add(board)
    void list.load()
  }

  select = (board: TrendingBoard): void => {
    this.board.value = board
    this.start()
  }

  /** All boards are in a language that the reader has left. */
  forgetBoards = (): void => {
    for (const list of [this.posts.overall, this.posts.rising, this.works]) list.clear()
    this.opened.clear()
    this.start()
  }

  private postBoard(board: 'overall' | 'rising') {
    return new PagedList(
      this.latest(),
      () => onePage(this.api.trendingPosts(board)),
      ({ post }) => post.id,
      this.options,
    )
  }
}
