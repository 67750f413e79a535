import { effect, type ReadonlySignal, signal, untracked } from '@preact/signals'
import { h } from 'preact'
import type { ReaderFeedCollection } from '../../../api/collections/collection'
import type { ReaderEssay, ReaderEssayImage } from '../../../api/essays/essay'
import type { ReaderEssayCard } from '../../../api/essays/essay-card'
import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderWorkCardResponse } from '../../../api/works/reader-work'
import { collectionSubscriptionSession } from '../../../common/booklists/collection-subscription-session'
import { EssayNetworkImage } from '../../../common/essays/essay-network-image'
import { essaySession } from '../../../common/essays/essay-session'
import { hasAccountSession, promptSignIn, requireAccount } from '../../../common/guest/guest-gate'
import { AuthLoginRedirect } from '../../../common/route-arguments/auth-login-redirect'
import { BooklistDetailArgs } from '../../../common/route-arguments/booklist-routes'
import { EssayDetailArgs } from '../../../common/route-arguments/essay-routes'
import { ReaderRouteArgs } from '../../../common/route-arguments/reader-route-args'
import type { KnownWork } from '../../../common/route-arguments/works-routes'
import { shareEssay, shareWork } from '../../../common/share'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import { BookDetailPresenter } from '../../../common/works/book-detail-presenter'
import { find } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { destination } from '../../../navigation/route'
import { VarnelImageViewer } from '../../../ui/viewer/varnel-image-viewer'
import { BooklistDiscussions } from '../booklist/booklist-discussions'
import type { FeedBooklistItem, FeedWorkItem } from '../feed/feed-item'
import type { HomeGlance } from '../glance/home-glance'
import type { HomeController } from '../home-controller'
import type { HomeTrial } from '../trial/home-trial'
import type { HomeWords } from '../words/home-words'
import { Dismissing } from './dismissing'
import { openMoreMenu } from './more-menu'
import type { TrialComments } from './trial-comments'

/** What readers do with the things in the feed, beside reading them. */
export class HomeActions {
  private readonly shelf = find(bookshelfSession)
  private readonly subscriptions = find(collectionSubscriptionSession)
  private readonly essays = find(essaySession)
  readonly dismissing: Dismissing
  readonly discussions = new BooklistDiscussions()
  private knownComments: TrialComments | null = null
  private readonly knownWords = signal<HomeWords | null>(null)

  constructor(
    private readonly home: HomeController,
    readonly glance: HomeGlance,
  ) {
    this.dismissing = new Dismissing(home, [home.feed, glance])
    home.onClose(effect(this.followEssays))
    void BookDetailPresenter.prepareSheet()
    void this.bringWords()
  }

  /** What can be asked about the words on the cards. Comes last: somebody has to read them first. */
  get words(): ReadonlySignal<HomeWords | null> {
    return this.knownWords
  }

  readonly bringWords = async (): Promise<HomeWords> => {
    const file = await import('../words/home-words')
    this.knownWords.value ??= new file.HomeWords(this.home, this)
    return this.knownWords.value
  }

  /** Everything was for another language. */
  startAnew(): void {
    this.dismissing.withdraw()
    this.discussions.reset()
    this.glance.startAnew()
  }

  readonly openDetail = (item: FeedWorkItem): void => {
    this.home.reportClick(item)
    this.openWork(item.feedWork.work)
  }

  /** A guest who signs in for it finds the work saved, and reads on in it. */
  readonly toggleBookshelf = (trial: HomeTrial): void => {
    const { workId, inBookshelf } = trial.work
    if (hasAccountSession()) return void this.shelf.toggle(workId, inBookshelf)
    const onSignedIn = () => void this.shelf.addAfterSignIn(workId)
    const reader = destination('/reader', trial.wayOn({ orChapterInView: true }))
    void promptSignIn('bookshelf', new AuthLoginRedirect(reader, { onSignedIn }))
  }

  /** The same from a small card, where there is no text to go on with. */
  readonly toggleGlancedWork = ({ workId, inBookshelf }: ReaderWorkCardResponse): void => {
    const onSignedIn = () => void this.shelf.addAfterSignIn(workId)
    if (requireAccount('bookshelf', new AuthLoginRedirect(null, { onSignedIn }))) {
      void this.shelf.toggle(workId, inBookshelf)
    }
  }

  readonly reportSeen = (item: FeedWorkItem): void => this.home.reportSeen(item)

  readonly share = (work: ReaderWorkCardResponse): void => void shareWork(work)

  readonly openWork = (work: KnownWork & { readonly workId: string }): void =>
    void BookDetailPresenter.openSheet(work.workId, work)

  readonly readWork = (workId: string): void => this.home.openReader(new ReaderRouteArgs(workId))

  readonly openBooklist = ({ collectionId }: ReaderFeedCollection, place?: BooklistDetailArgs['place']): void => {
    if (collectionId !== '') void navigator.push('/booklist-detail', new BooklistDetailArgs(collectionId, place))
  }

  readonly toggleSubscription = (booklist: ReaderFeedCollection): void => {
    if (requireAccount('collection')) void this.subscriptions.toggle(booklist)
  }

  readonly openEssay = ({ essayId }: ReaderEssayCard | ReaderEssay, place?: EssayDetailArgs['place']): void =>
    void navigator.push('/essay-detail', new EssayDetailArgs(essayId, place))

  readonly likeEssay = ({ essayId, liked, likeCount }: ReaderEssay): void => {
    if (requireAccount('like')) void this.essays.toggleLike(essayId, { isOn: liked, count: likeCount })
  }

  readonly openEssayImage = ({ images }: ReaderEssay, image: ReaderEssayImage): void =>
    void VarnelImageViewer.show(images, images.indexOf(image), ({ imageId }) =>
      h(EssayNetworkImage, { imageId, fit: 'contain' }),
    )

  readonly shareEssay = ({ title, author, plainText }: ReaderEssay): void =>
    void shareEssay({ title: title ?? '', authorName: author.displayName, plainText })

  readonly openMore = (item: FeedWorkItem | FeedBooklistItem): void => void openMoreMenu(item, this.dismissing)

  readonly openChapterComments = async (trial: HomeTrial): Promise<void> => (await this.comments()).openChapter(trial)

  readonly openParagraphComments = async (
    trial: HomeTrial,
    chapterId: string,
    badge: ReaderParagraphCommentBadge,
  ): Promise<void> => (await this.comments()).openParagraph(trial, chapterId, badge)

  /** Their topics are offered to whoever writes one, and what was deleted on another page goes here as well. */
  private readonly followEssays = (): void => {
    for (const list of [this.home.feed.list, this.glance.list] as const) {
      for (const item of list.items.value) {
        if (item.kind !== 'essay') continue
        const { essayId, topics } = item.essay
        this.essays.noteTopics(essayId, topics)
        if (this.essays.isDeleted(essayId)) untracked(() => list.remove(item.key))
      }
    }
  }

  private async comments(): Promise<TrialComments> {
    const file = await import('./trial-comments')
    this.knownComments ??= new file.TrialComments(this.home)
    return this.knownComments
  }
}
