/*
 * Draws the small cards for works, booklists and essays on one shared frame. The frame lays out
 * picture, text, footer and the button for more, and the exported cards fill these places from
 * their item and hand taps on to HomeActions. They keep no state of their own: whether a work is
 * saved or an essay liked, and the number beside it, is asked of shared sessions, which are given
 * the item's own values along with its id.
 */
import type { ComponentChildren } from 'preact'
import { useRef } from 'preact/hooks'
import type { ReaderFeedCollection } from '../../../api/collections/collection'
import type { ReaderEssayCard } from '../../../api/essays/essay-card'
import { VarnelBooklistThumbnail } from '../../../common/booklists/booklist-thumbnail'
import { EssayNetworkImage } from '../../../common/essays/essay-network-image'
import { essaySession } from '../../../common/essays/essay-session'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import { BookshelfHeart } from '../../../common/works/bookshelf-heart'
import { Seen } from '../../../common/works/seen'
import { find } from '../../../core/registry'
import { VarnelFormat } from '../../../text/format'
import { VarnelEssayComponentText } from '../../../text/groups/components/essay-text'
import { VarnelHomeBooklistText } from '../../../text/groups/home/home-booklist-text'
import { VarnelHomeGlanceText } from '../../../text/groups/home/home-glance-text'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import { VarnelAvatar } from '../../../ui/covers/varnel-avatar'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { usePicture } from '../../../ui/images/use-picture'
import { VarnelLanguageRatio } from '../../../ui/language/language-ratio'
import { VarnelSupportedLanguage } from '../../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../../ui/language/varnel-language-chip'
import { VarnelLanguageLegend } from '../../../ui/language/varnel-language-legend'
import { useWidth } from '../../../ui/layout/use-width'
import type { HomeActions } from '../actions/home-actions'
import type { FeedBooklistItem, FeedWorkItem } from '../feed/feed-item'
import styles from './glance-cards.module.css'

interface GlanceCardProps {
  /**
   * Any element counts, even one that draws nothing yet, so the box for the picture is there
   * before the picture. False or null leaves the box out.
   */
  readonly media?: ComponentChildren
  readonly footer?: ComponentChildren
  readonly children: ComponentChildren
  /**
   * The spoken name of the pressable that opens the card. It has no content that could name it.
   */
  readonly label: string
  readonly onOpen: () => void
  /**
   * Left out where a card has no further actions, as for essays; then the body doesn't get the
   * class that goes with the button either.
   */
  readonly more?: { readonly title: string; readonly onTap: () => void; readonly 'data-key': string }
  /**
   * Reaches the article through the rest of the props, while the button for more has a key of its
   * own.
   */
  readonly 'data-key': string
}

/** What all small cards share. The whole card opens; what else can be tapped lies over that. */
function GlanceCard({ media, footer, children, label, onOpen, more, ...rest }: GlanceCardProps) {
  // The pressable that opens the card stands beside the content, not around it. So a tap on the
  // heart or on more doesn't bubble into onOpen, and no pressable lies within another.
  const text = useText(VarnelHomeTrialText)
  return (
    <article class={styles.card} {...rest}>
      <VarnelPressable class={styles.open} onTap={onOpen} aria-label={label} />
      {media && <div class={styles.media}>{media}</div>}
      <div class={styles.content}>
        <div class={more ? `${styles.body} ${styles.besideMore}` : styles.body}>{children}</div>
        {footer}
        {more && (
          <VarnelPressable
            class={styles.more}
            roomy
            onTap={more.onTap}
            data-key={more['data-key']}
            aria-label={text.moreActionsSemanticLabel({ title: more.title })}
          >
            <VarnelIcon name="more" size={14} color="currentColor" />
          </VarnelPressable>
        )}
      </div>
    </article>
  )
}

/**
 * The card of a work, and the only one of the three that reports having been seen and whose heart
 * can be pressed.
 */
export function GlanceWorkCard({ item, actions }: { readonly item: FeedWorkItem; readonly actions: HomeActions }) {
  const text = useText(VarnelHomeGlanceText)
  const shelf = find(bookshelfSession)
  const { attribution } = item
  const { work, stats, viewed, hasCover } = item.feedWork
  const { workId, author, inBookshelf } = work
  const title = VarnelFormat.bareTitle(work.title)
  // The chip goes by the source locale, while title and summary are marked with the metadata
  // locale, as the two can differ. Without a known language there is no chip.
  const language = VarnelSupportedLanguage.fromLocale(work.sourceLocale)
  // The item's own inBookshelf goes into this call and into displayCount below, so that heart and
  // number start from the same state. Passing different values would let them disagree.
  const isSaved = shelf.isInBookshelf(workId, inBookshelf)
  // Title and summary may be in another language than the page around them, so they carry their
  // own lang, and their direction comes from their letters. A null locale becomes undefined, which
  // leaves the attribute out.
  const shownIn = { lang: work.metadataLocale ?? undefined, dir: 'auto' } as const
  // The mark joins request and work: request r1 and work w7 give "r1 w7", so the same work brought
  // by another request has another mark. Without an attribution the mark is null.
  return (
    <Seen of={attribution ? `${attribution.requestId} ${workId}` : null} onSeen={() => actions.reportSeen(item)}>
      <GlanceCard
        label={text.cardSemanticLabel({ title, author })}
        onOpen={() => actions.openDetail(item)}
        more={{ title, onTap: () => actions.openMore(item), 'data-key': `home-glance-work-more-${workId}` }}
        media={hasCover && <Cover url={work.coverUrl} />}
        footer={
          <div class={styles.footer}>
            <span class={styles.meta} dir="auto">
              {author}
            </span>
            {viewed && <VarnelTag label={text.viewed} />}
            <VarnelPressable
              class={styles.heart}
              roomy
              onTap={() => actions.toggleGlancedWork(work)}
              aria-pressed={isSaved}
              aria-label={(isSaved ? text.removeFromBookshelfSemanticLabel : text.addToBookshelfSemanticLabel)({
                title,
              })}
              data-key={`home-glance-bookshelf-${workId}`}
            >
              <BookshelfHeart active={isSaved} size={14} />
              {VarnelFormat.count(shelf.displayCount(workId, stats.bookshelfCount, inBookshelf))}
            </VarnelPressable>
          </div>
        }
        data-key={`home-glance-work-${workId}`}
      >
        {language && <VarnelLanguageChip language={language} />}
        <p class={styles.title} {...shownIn}>
          {title}
        </p>
        {work.summary && (
          <p class={styles.words} style={{ '--lines': 3 }} {...shownIn}>
            {work.summary}
          </p>
        )}
        {work.reasonText && <p class={styles.meta}>{work.reasonText}</p>}
      </GlanceCard>
    </Seen>
  )
}

function Cover({ url }: { readonly url: string | null }) {
  // Draws nothing while there is no image. The alt text is empty since the card's label already
  // names the work, and a screen reader would otherwise hear of it twice.
  const { image } = usePicture(url)
  return image && <img {...image} class={styles.cover} alt="" />
}

interface GlanceBooklistCardProps {
  readonly item: FeedBooklistItem
  readonly actions: HomeActions
}

/**
 * The card of a booklist, with a fan of its covers and a legend of the languages its books were
 * written in.
 */
export function GlanceBooklistCard({ item, actions }: GlanceBooklistCardProps) {
  const text = useText(VarnelHomeGlanceText)
  const { kindLabel } = useText(VarnelHomeBooklistText)
  const { booklist } = item
  const { collectionId, title, books, bookCount, ownerLabel: curator } = booklist
  // Counts only the books that came with the item, while the line under the title gives bookCount,
  // which is a number of its own. With no ratios the footer is false and nothing is drawn for it.
  const ratios = VarnelLanguageRatio.fromLocales(books.map(({ sourceLocale }) => sourceLocale))
  return (
    <GlanceCard
      label={title}
      onOpen={() => actions.openBooklist(booklist)}
      more={{ title, onTap: () => actions.openMore(item), 'data-key': `home-glance-booklist-more-${collectionId}` }}
      media={<Fan books={books} />}
      footer={
        ratios.length > 0 && <VarnelLanguageLegend ratios={ratios} maxItems={3} direction="vertical" swatch="dot" />
      }
      data-key={`home-glance-collection-${collectionId}`}
    >
      <VarnelTag label={kindLabel} />
      <p class={styles.title} dir="auto">
        {title}
      </p>
      <p class={styles.meta}>{text.booklistMeta(bookCount, { curator })}</p>
    </GlanceCard>
  )
}

function Fan({ books }: Pick<ReaderFeedCollection, 'books'>) {
  // The ref is on the surrounding div, so the width measured is that of the place and not of the
  // covers in it. The thumbnail gets half of it as its height: 160 pixels of width give 80.
  const place = useRef<HTMLDivElement>(null)
  return (
    <div ref={place} class={styles.fan}>
      <VarnelBooklistThumbnail covers={books} height={useWidth(place) / 2} />
    </div>
  )
}

/**
 * The card of an essay. Its heart is a plain span that shows the like without changing it, so a
 * tap there isn't handled apart from the card.
 */
export function GlanceEssayCard({
  essay,
  actions,
}: {
  readonly essay: ReaderEssayCard
  readonly actions: HomeActions
}) {
  const text = useText(VarnelEssayComponentText)
  // The title may be missing. Then the excerpt takes its place in the spoken label and gets five
  // lines instead of three, with a class for standing alone. The number of pictures appears only
  // from two on, and only over a cover image.
  const { essayId, author, title, excerpt, coverImage, imageCount } = essay
  // The essay's own liked and likeCount go along with the id, and heart and number are both drawn
  // from the one answer, so they can't contradict each other.
  const like = find(essaySession).like(essayId, { isOn: essay.liked, count: essay.likeCount })
  return (
    <GlanceCard
      label={text.cardSemanticLabel({ author: author.displayName, title: title ?? excerpt })}
      onOpen={() => actions.openEssay(essay)}
      media={
        coverImage && (
          <>
            <EssayNetworkImage imageId={coverImage.imageId} />
            {imageCount > 1 && <span class={styles.count}>{text.imageCount({ count: imageCount })}</span>}
          </>
        )
      }
      footer={
        <div class={styles.footer}>
          <VarnelAvatar name={author.displayName} imageUrl={author.avatarUrl} size={16} />
          <span class={styles.meta} dir="auto">
            {author.displayName}
          </span>
          <span class={styles.heart} data-on={like.isOn}>
            <BookshelfHeart active={like.isOn} size={14} />
            {VarnelFormat.count(like.count)}
          </span>
        </div>
      }
      data-key={`home-glance-essay-${essayId}`}
    >
      {title && (
        <p class={styles.title} dir="auto">
          {title}
        </p>
      )}
      {excerpt && (
        <p
          class={title ? styles.words : `${styles.words} ${styles.alone}`}
          style={{ '--lines': title ? 3 : 5 }}
          dir="auto"
        >
          {excerpt}
        </p>
      )}
    </GlanceCard>
  )
}
