import { signal } from '@preact/signals'
import { TabRefresh } from '../../common/tab-refresh'
import { presentAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { i18nService, localeRevision } from '../../text/i18n-service'
import { DiscussionController } from './discussion-controller'
import { DiscussionPosts } from './discussion-posts'
import { FindBooksController } from './find-books-controller'
import { TrendingController } from './trending-controller'

export const exploreSections = ['findBooks', 'discussion', 'trending'] as const
export type ExploreSection = (typeof exploreSections)[number]

/** The explore tab: three sections, of which those are loaded that the reader has opened. */
export class ExploreController extends PageController {
  private readonly reactions = new DiscussionPosts()
  private readonly started = new Set<ExploreSection>(['findBooks'])
  readonly section = signal<ExploreSection>('findBooks')
  readonly findBooks = new FindBooksController()
  readonly discussion = new DiscussionController(this.reactions)
  readonly trending = new TrendingController(this.reactions)

  constructor() {
    super()
    const { findBooks, discussion, trending } = this
    for (const part of [findBooks, discussion, trending]) this.onClose(() => part.close())
    const refresh = new TabRefresh({
      tab: 'explore',
      freshMinutes: 10,
      refresh: () => {
        // The booklists may stay as they are; then no load marks the tab as fresh, and every return to it would refresh
        // once more.
        if (findBooks.refreshQuietly()) refresh.markLoaded()
      },
    })
    this.onClose(refresh.stop)
    this.watch(() => findBooks.feed.first.value, refresh.markLoaded)
    this.watch(presentAccount, this.reactions.forgetLikes)
    const { contentLocaleRevision } = find(i18nService)
    this.watch(() => localeRevision() + contentLocaleRevision.value, this.reloadInNewLanguage)
  }

  select = (section: ExploreSection): void => {
    if (section === this.section.peek()) return
    this.section.value = section
    const isFirst = !this.started.has(section)
    this.started.add(section)
    if (section === 'discussion' && isFirst) void this.discussion.posts.load()
    if (section === 'trending') this.trending.start()
  }

  /** Whatever was loaded came in the language before. */
  private reloadInNewLanguage = (): void => {
    this.reactions.forgetOriginals()
    void this.findBooks.feed.refresh()
    if (this.started.has('discussion')) void this.discussion.posts.refresh()
    if (this.started.has('trending')) this.trending.forgetBoards()
  }
}
