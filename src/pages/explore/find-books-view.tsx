import type { TargetedEvent } from 'preact'
import { useEffect, useRef, useState } from 'preact/hooks'
import type { ExploreBooklist } from '../../api/explore/explore-lists'
import { VarnelBooklistShelfCard } from '../../common/booklists/booklist-shelf-card'
import { ListBody, ListRefresh } from '../../common/lists/list-body'
import { isGuest } from '../../core/present-account'
import { windowSize } from '../../platform/screen'
import { VarnelExploreBooklistsPageText } from '../../text/groups/explore/explore-booklists-text'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelGlassIconButton } from '../../ui/glass/varnel-glass-icon-button'
import { VarnelGlassTopBar } from '../../ui/glass/varnel-glass-top-bar'
import { VarnelLanguageRatio } from '../../ui/language/language-ratio'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelLanguageLegend } from '../../ui/language/varnel-language-legend'
import { Later } from '../../ui/layout/later'
import { scrollerAround } from '../../ui/layout/scroller-around'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { BannerCarousel } from './banner-carousel'
import { CollectionFeedCard } from './collection-feed-card'
import { EntryTiles } from './entry-tiles'
import type { FindBooksController } from './find-books-controller'
import styles from './find-books-view.module.css'
import { openCollection } from './open-from-explore'
import { sampleBooklist } from './public-booklists-page'
import { TypeGrid } from './type-tiles'

interface Props {
  readonly controller: FindBooksController
}

export function FindBooksView({ controller }: Props) {
  const text = useText(VarnelExplorePageText)
  const lists = useText(VarnelExploreBooklistsPageText)
  const entries = useRef<HTMLDivElement>(null)
  return (
    <>
      <ListRefresh list={controller.feed} text={lists} />
      <AiShortcut controller={controller} entries={entries} />
      <div class={styles.column}>
        <Banners controller={controller} />
        <EntryTiles controller={controller} row={entries} />
        <h2 class={styles.heading}>{text.browseByType}</h2>
        <TypeGrid controller={controller} />
        <OwnedBooklists controller={controller} />
        <PopularBooklists controller={controller} />
      </div>
    </>
  )
}

/** Below the reader's own booklists they lie out of sight, and come a moment after what stands above. */
function PopularBooklists({ controller }: Props) {
  const text = useText(VarnelExplorePageText)
  const lists = useText(VarnelExploreBooklistsPageText)
  return (
    <Later isSeen={controller.owned.items.value.length === 0}>
      <h2 class={styles.heading}>{text.popularBooklistsTitle}</h2>
      <ListBody
        list={controller.feed}
        sample={sampleFed}
        gap={20}
        rowsAtFirst={2}
        text={lists}
        empty={{ title: lists.empty }}
        compact
        row={(booklist, place) => (
          <CollectionFeedCard
            key={booklist.collectionId}
            booklist={booklist}
            position={place}
            onTap={() => controller.openFeedCollection(booklist, place)}
            onOpenWork={controller.openFeedWork}
          />
        )}
      />
    </Later>
  )
}

const sampleFed: ExploreBooklist = {
  ...sampleBooklist,
  description: 'What holds these books together, in a few words.',
}

function Banners({ controller }: Props) {
  const banners = controller.banners.all.value
  if (banners?.length === 0) return null
  if (banners) return <BannerCarousel banners={banners} />
  return (
    <VarnelSkeletonGroup>
      <div class={styles.bannerPlace} data-key="explore-banner-skeleton">
        <VarnelSkeleton height="100%" radius="var(--radius-lg)" />
      </div>
    </VarnelSkeletonGroup>
  )
}

/** So many of the reader's own booklists a phone shows at first; the next come a moment later. */
const ownedAtFirst = 2
/** So many are drawn until a finger moves them, and as many more whenever it comes near their end. */
const ownedAtOnce = 6
/** How much of the page's width each takes. */
const ownedShare = 0.86

function OwnedBooklists({ controller: { owned } }: Props) {
  const text = useText(VarnelExplorePageText)
  const [drawn, setDrawn] = useState(ownedAtOnce)
  const items = owned.items.value
  const hasFailed = owned.failure.value !== null
  if (isGuest() || (items.length === 0 && !hasFailed)) return null
  const follow = ({ currentTarget: { scrollLeft, clientWidth, scrollWidth } }: TargetedEvent<HTMLElement>) => {
    // Runs to the left in Arabic and Hebrew.
    const isNearEnd = Math.abs(scrollLeft) > scrollWidth - 3 * clientWidth
    if (isNearEnd && drawn < items.length) setDrawn(drawn + ownedAtOnce)
  }
  const cards = (start: number, end: number) =>
    items.slice(start, end).map((booklist) => <OwnedCard key={booklist.collectionId} booklist={booklist} />)
  return (
    <>
      <h2 class={styles.heading}>{text.ownedCollections}</h2>
      {hasFailed && (
        <VarnelButton label={text.retry} variant="bordered" size="large" onPressed={() => void owned.load()} />
      )}
      {items.length > 0 && (
        <div class={styles.rail} onScroll={follow} data-key="explore-owned">
          {cards(0, ownedAtFirst)}
          <Later isSeen={windowSize.width.peek() > 600}>{cards(ownedAtFirst, drawn)}</Later>
        </div>
      )}
    </>
  )
}

function OwnedCard({ booklist }: { readonly booklist: ExploreBooklist }) {
  const text = useText(VarnelExplorePageText)
  const { collectionId, title, bookCount, books, isAiGenerated } = booklist
  // Shares would be wrong if they were those of some books only.
  const isWhole =
    books.length === bookCount && books.every(({ sourceLocale }) => VarnelSupportedLanguage.fromLocale(sourceLocale))
  const ratios = isWhole ? VarnelLanguageRatio.fromLocales(books.map(({ sourceLocale }) => sourceLocale)) : []
  return (
    <div class={styles.owned} style={{ width: `${ownedShare * 100}%` }}>
      <VarnelBooklistShelfCard
        title={title}
        bookCount={bookCount}
        covers={books}
        badge={isAiGenerated ? text.aiOrigin : null}
        onTap={() => openCollection(collectionId)}
        expectedWidth={Math.round((windowSize.width.peek() - 40) * ownedShare)}
        footer={
          ratios.length > 0 && (
            <div class={styles.legend}>
              <VarnelLanguageLegend ratios={ratios} maxItems={4} direction="vertical" swatch="square" />
            </div>
          )
        }
      />
    </div>
  )
}

interface AiShortcutProps extends Props {
  readonly entries: { readonly current: HTMLElement | null }
}

/** Takes the place of its entry, once that has scrolled away under the bar. */
function AiShortcut({ controller, entries }: AiShortcutProps) {
  const text = useText(VarnelExplorePageText)
  const [isShown, setShown] = useState(false)
  useEffect(() => {
    const row = entries.current!
    const clearance = VarnelGlassTopBar.floatingClearance
    const observer = new IntersectionObserver(
      ([entry]) => setShown(!entry!.isIntersecting && entry!.boundingClientRect.top < clearance),
      { root: scrollerAround(row), rootMargin: `-${clearance}px 0px 0px` },
    )
    observer.observe(row)
    return () => observer.disconnect()
  }, [])
  return (
    <div class={styles.shortcut}>
      {isShown && (
        <div data-key="explore-floating-ai">
          <VarnelGlassIconButton label={text.aiBooklistEntry} icon="sparkleOutline" onTap={controller.openAiBooklist} />
        </div>
      )}
    </div>
  )
}
