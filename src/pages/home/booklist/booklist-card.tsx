/*
 * Lays out a booklist as one page of the feed, with a carousel of covers on top and tabs and
 * buttons below. The feed's current item decides whether the card is in view, and that in turn
 * lets the lower parts be drawn and the discussion be fetched. Taps go out through the home
 * actions; subscriptions are read from a shared session. The height of the card is measured into a
 * signal that all cards share, and the carousel takes its size from it.
 */
import { signal } from '@preact/signals'
import { useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks'
import type { ReaderFeedCollection } from '../../../api/collections/collection'
import { discussionTextOf } from '../../../api/collections/discussion'
import { collectionSubscriptionSession } from '../../../common/booklists/collection-subscription-session'
import { VarnelCommentPost } from '../../../common/comments/varnel-comment-post'
import { find } from '../../../core/registry'
import { VarnelCommentItemText } from '../../../text/groups/components/comment-item-text'
import { VarnelHomeBooklistText } from '../../../text/groups/home/home-booklist-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelBookCover } from '../../../ui/covers/varnel-book-cover'
import { VarnelLanguageRatio } from '../../../ui/language/language-ratio'
import { VarnelSupportedLanguage } from '../../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../../ui/language/varnel-language-chip'
import { VarnelLanguageLegend } from '../../../ui/language/varnel-language-legend'
import { Later } from '../../../ui/layout/later'
import { VarnelDivider } from '../../../ui/layout/varnel-divider'
import { VarnelListRow } from '../../../ui/layout/varnel-list-row'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelTabs } from '../../../ui/tabs/varnel-tabs'
import type { HomeActions } from '../actions/home-actions'
import type { FeedBooklistItem } from '../feed/feed-item'
import type { HomeController } from '../home-controller'
import styles from './booklist-card.module.css'
import { BooklistCarousel } from './booklist-carousel'
import type { DiscussionPreview } from './booklist-discussions'

interface BooklistCardProps {
  readonly item: FeedBooklistItem
  readonly controller: HomeController
  readonly actions: HomeActions
}

/**
 * The order in which the tabs stand is set in BelowCovers; these names also serve as keys to the
 * labels there.
 */
type Tab = 'recommend' | 'catalog' | 'discussion'

/** All cards are alike: what the first one measures spares the others a second layout. */
const cardHeight = signal(0)

/** A booklist in the feed: its covers, why it exists, what is in it, and what readers say of it. */
export function BooklistCard({ item, controller, actions }: BooklistCardProps) {
  const { booklist } = item
  const text = useText(VarnelHomeBooklistText)
  const subscriptions = find(collectionSubscriptionSession)
  const card = useRef<HTMLElement>(null)
  // Compared by key, so it holds even if the feed has made a new object for the same item.
  const isInView = controller.feed.current.value?.key === item.key
  // A layout effect, so that observing starts once the card is in the page. It runs once per card,
  // and the observer goes with the card.
  useLayoutEffect(() => {
    // An observer also reports when it starts, which gives the first measure. The carousel takes
    // 41% of it, held between 180 and 276: a card of 600 gives 246, one of 400 gives 164 and so
    // 180, one of 700 gives 287 and so 276. Until a card has been measured the height is 0, and
    // the carousel 180.
    const observer = new ResizeObserver(() => {
      cardHeight.value = card.current!.clientHeight
    })
    observer.observe(card.current!)
    return () => observer.disconnect()
  }, [])
  // Null when the feed has no further work to offer; the button below then has no handler.
  // Otherwise it turns the pager straight to that place.
  const next = controller.feed.nextWork(item.key)
  return (
    <div class={styles.page}>
      <article ref={card} class={styles.card} data-key={`home-booklist:${booklist.collectionId}`}>
        <BooklistCarousel
          booklist={booklist}
          subscriberCount={subscriptions.displayCount(booklist)}
          height={Math.min(276, Math.max(180, 0.41 * cardHeight.value))}
          isInView={isInView}
          onOpen={() => actions.openBooklist(booklist)}
          onOpenWork={actions.openWork}
          onMore={() => actions.openMore(item)}
        />
        <Later isSeen={isInView}>
          <BelowCovers booklist={booklist} actions={actions} isInView={isInView} />
        </Later>
      </article>
      <VarnelButton
        label={text.dismiss}
        variant="plain"
        size="small"
        onPressed={next === null ? undefined : () => void controller.feed.pager.turnTo(next)}
        data-key="home-booklist-next"
      />
    </div>
  )
}

/**
 * The part that may wait until the card is seen. It stays in step with the discussions by reading
 * their state while drawing, and asks for them in an effect.
 */
function BelowCovers({ booklist, actions, isInView }: PaneProps & { readonly isInView: boolean }) {
  const { collectionId } = booklist
  const text = useText(VarnelHomeBooklistText)
  // Nothing until a preview is known for this booklist; that alone decides whether there is a
  // third tab.
  const discussion = actions.discussions.of(collectionId)
  const [chosen, choose] = useState<Tab>('recommend')
  // Read here so that a new round draws the card again, and listed below so that the effect then
  // asks once more.
  const round = actions.discussions.round.value
  useEffect(() => {
    // Cards out of view ask for nothing, which spares a request for booklists the reader never
    // reaches.
    if (isInView) void actions.discussions.ensure(collectionId)
  }, [isInView, collectionId, actions, round])

  const tabs: readonly Tab[] = discussion ? ['recommend', 'catalog', 'discussion'] : ['recommend', 'catalog']
  // The choice is kept apart from what is shown. If the discussion goes away while its tab is
  // open, the card falls back to the recommendation instead of looking for a tab at index -1; when
  // it comes back, so does the reader's choice.
  const tab = tabs.includes(chosen) ? chosen : 'recommend'
  // Zero posts, or no discussion, leaves the tab without a number.
  const posts = discussion?.posts.length ?? 0
  // The catalog's number is the size of the whole booklist, not of the books that came with the
  // feed.
  const labels = {
    recommend: { label: text.tabRecommend },
    catalog: { label: text.tabCatalog, trailing: String(booklist.bookCount) },
    discussion: { label: text.tabDiscussion, trailing: posts > 0 ? String(posts) : undefined },
  }
  const isSubscribed = find(collectionSubscriptionSession).isSubscribed(booklist)
  // Undefined for a booklist that came without books, and then the reading button has no handler.
  const [firstBook] = booklist.books
  return (
    <>
      <div class={styles.tabs}>
        <VarnelTabs
          look="section"
          items={tabs.map((each) => labels[each])}
          index={tabs.indexOf(tab)}
          onChanged={(index) => choose(tabs[index]!)}
        />
      </div>
      <div class={styles.pane}>
        {tab === 'recommend' && (
          <Later isSeen={isInView}>
            <Recommendation booklist={booklist} />
          </Later>
        )}
        {tab === 'catalog' && <Catalog booklist={booklist} actions={actions} />}
        {tab === 'discussion' && discussion && (
          <Discussion booklist={booklist} discussion={discussion} actions={actions} />
        )}
      </div>
      <div class={styles.buttons}>
        <VarnelButton
          label={text.enterReading}
          size="large"
          expand={false}
          onPressed={firstBook && (() => actions.readWork(firstBook.workId))}
          data-key="home-booklist-read"
        />
        <VarnelButton
          label={isSubscribed ? text.subscribed : text.subscribe}
          variant="bordered"
          size="large"
          expand={false}
          aria-pressed={isSubscribed}
          onPressed={() => actions.toggleSubscription(booklist)}
          data-key="home-booklist-subscribe"
        />
      </div>
    </>
  )
}

/**
 * The description and the legend each drop out when there is nothing to show. A booklist with
 * neither leaves the pane empty.
 */
function Recommendation({ booklist }: { readonly booklist: ReaderFeedCollection }) {
  // One locale per listed book goes in, repeats included, since the shares depend on how often
  // each occurs.
  const ratios = VarnelLanguageRatio.fromLocales(booklist.books.map(({ sourceLocale }) => sourceLocale))
  return (
    <div class={styles.reasons}>
      {booklist.description && (
        <p class={styles.description} dir="auto">
          {booklist.description}
        </p>
      )}
      {ratios.length > 0 && <VarnelLanguageLegend ratios={ratios} maxItems={4} direction="horizontal" swatch="dot" />}
    </div>
  )
}

interface PaneProps {
  readonly booklist: ReaderFeedCollection
  readonly actions: HomeActions
}

/**
 * Rows are numbered from one and padded to two digits: place 0 reads 01 and place 9 reads 10. A
 * tap opens the work, unlike the large button below, which begins reading the first one.
 */
function Catalog({ booklist, actions }: PaneProps) {
  const text = useText(VarnelHomeBooklistText)
  // The feed may bring fewer books than the booklist has: 18 counted and 5 listed leave 13 for the
  // button to announce. At zero or below there is no button.
  const missing = booklist.bookCount - booklist.books.length
  return (
    <div class={styles.rows}>
      {booklist.books.map((book, place) => {
        // A locale that yields no language leaves the row without a chip.
        const language = VarnelSupportedLanguage.fromLocale(book.sourceLocale)
        return (
          <VarnelListRow
            key={book.workId}
            prefix={<span class={styles.number}>{String(place + 1).padStart(2, '0')}</span>}
            leading={<VarnelBookCover imageUrl={book.coverUrl} title={book.title} width={56} />}
            title={book.title}
            subtitle={book.author}
            languageChip={language && <VarnelLanguageChip language={language} />}
            onTap={() => actions.openWork(book)}
          />
        )
      })}
      {missing > 0 && (
        <VarnelButton
          label={text.moreBooks(missing)}
          variant="plain"
          size="small"
          trailingIcon="chevronRight"
          onPressed={() => actions.openBooklist(booklist)}
        />
      )}
    </div>
  )
}

/** As much of a discussion as a card has room for. */
const mostPosts = 2

/**
 * Shows either an invitation to begin or the first posts. Both lead to the booklist's own page
 * with its discussion open.
 */
function Discussion({ booklist, discussion, actions }: PaneProps & { readonly discussion: DiscussionPreview }) {
  const text = useText(VarnelHomeBooklistText)
  const item = useText(VarnelCommentItemText)
  const { posts, status } = discussion
  // With an id it leads to that post, without one to the discussion as a whole.
  const open = (discussionId?: string) => actions.openBooklist(booklist, { discussionId, openDiscussion: true })
  if (posts.length === 0) {
    // Wrapped in a function of its own, so that nothing the button may pass along is taken for a
    // post's id. It is offered while the status is 'open'; otherwise the empty state has no
    // button.
    const start = { label: text.startDiscussion, onPress: () => open(), 'data-key': 'home-booklist-start-discussion' }
    return (
      <VarnelPageState
        compact
        title={text.discussionEmptyTitle}
        message={text.discussionEmptyHint}
        action={status === 'open' ? start : undefined}
      />
    )
  }
  // Five posts show two here, but the tab and the last button both say five, as they count the
  // whole preview.
  return (
    <div class={styles.rows}>
      {posts.slice(0, mostPosts).map((post, place) => {
        // A post may have no title; the press area, which has no words of its own, is then named
        // by the content.
        const { title, content } = discussionTextOf(post, post.body)
        return (
          <div key={post.id} class={styles.post}>
            {place > 0 && <VarnelDivider />}
            <VarnelPressable class={styles.open} onTap={() => open(post.id)} aria-label={title ?? content} />
            <VarnelCommentPost
              title={title}
              body={content}
              maxBodyLines={3}
              authorName={item.displayName(post.userDisplayName)}
              avatarUrl={post.userAvatarUrl}
              sourceLocale={post.sourceLocale}
              createdAt={post.createdAt}
              replyCount={post.replyCount}
              likeCount={post.likeCount}
              liked={post.liked}
            />
          </div>
        )
      })}
      <VarnelButton
        label={text.enterDiscussion(posts.length)}
        variant="plain"
        size="small"
        trailingIcon="chevronRight"
        onPressed={() => open()}
      />
    </div>
  )
}
