/*
 * Shows the leading covers of a booklist and lets them be dragged, tapped or left to move by
 * themselves. CoverFan handles the motion of the covers and is given setFront to report which is
 * in front; that place chooses the backdrop, the title below and the marked dot. Finger, tap and
 * timer all work through the same fan. A count of the reader's moves ties them together, since a
 * new count starts the timer afresh.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import type { ReaderFeedCollection, ReaderFeedCollectionWork } from '../../../api/collections/collection'
import { followFinger } from '../../../platform/finger-drag'
import { reducedMotion } from '../../../platform/motion-preference'
import { VarnelHomeBooklistText } from '../../../text/groups/home/home-booklist-text'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import { VarnelBookCover } from '../../../ui/covers/varnel-book-cover'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { Later } from '../../../ui/layout/later'
import { Backdrop } from './backdrop'
import styles from './booklist-carousel.module.css'
import { CoverFan } from './cover-fan'

const mostCovers = 5
/**
 * In milliseconds, from one step of the timer to the next.
 */
const restTime = 3200

interface BooklistCarouselProps {
  readonly booklist: ReaderFeedCollection
  readonly subscriberCount: number
  readonly height: number
  /** The covers go on by themselves while the card is in view. */
  readonly isInView: boolean
  readonly onOpen: () => void
  readonly onOpenWork: (work: ReaderFeedCollectionWork) => void
  readonly onMore: () => void
}

/** The first books of a booklist, one after the other in front, over a ground in the colours of its cover. */
export function BooklistCarousel(props: BooklistCarouselProps) {
  const { booklist, height, isInView, onOpenWork } = props
  const text = useText(VarnelHomeBooklistText)
  const menu = useText(VarnelHomeTrialText)
  // A booklist of 18 still gets five covers and five dots, while the tag on top gives its full
  // count.
  const books = booklist.books.slice(0, mostCovers)
  const stage = useRef<HTMLDivElement>(null)
  const [front, setFront] = useState(0)
  // Kept in a ref because the timer and the taps need the fan that is alive now, and changing it
  // needs no new drawing.
  const fan = useRef<CoverFan | null>(null)
  /** After each move of the reader the covers rest as long as ever. */
  const [moves, setMoves] = useState(0)
  // Adds to the latest count and not to one it has captured: the finger handlers below are set up
  // once and go on using the function from that drawing.
  const moved = () => setMoves((count) => count + 1)

  // Runs after the cover elements are in the page and before they are painted, so the fan has its
  // stage at hand. Another booklist or another number of covers closes the old fan and makes a new
  // one.
  useLayoutEffect(() => {
    if (books.length === 0) return
    const covers = new CoverFan(stage.current!, books.length, setFront)
    fan.current = covers
    // A single cover has nowhere to go, so no finger is followed and letGo is false.
    const letGo =
      books.length > 1 &&
      followFinger(stage.current!, {
        takes: ({ across, down }) => {
          // The drag is taken when it goes further sideways than up or down: 9 across and 8 down
          // is taken, 8 and 8 is not. Leaving the rest alone keeps the feed's own vertical turning
          // possible.
          if (Math.abs(across) <= Math.abs(down)) return false
          // Holds the covers from the moment the drag is accepted, before the first move arrives.
          covers.hold()
          return true
        },
        move: (across) => covers.drag(across),
        end: (speed) => {
          covers.release(speed)
          moved()
        },
        // A drag that is broken off still has to release the covers, or they would stay held; it
        // does so without speed.
        cancel: () => {
          covers.release(0)
          moved()
        },
      })
    // The finger is let go first, so that no late movement reaches a fan that is already closed.
    return () => {
      if (letGo) letGo()
      covers.close()
    }
  }, [booklist.collectionId, books.length])

  // Being a signal, the motion preference stops or starts the timer as soon as it changes.
  const mayGoOn = isInView && books.length > 1 && !reducedMotion.value
  useLayoutEffect(() => {
    if (!mayGoOn) return
    // Each new count of moves clears this timer and sets another. A reader who drags 3000 ms into
    // a rest gets the full 3200 again, not the 200 that were left.
    const timer = setInterval(() => {
      // Another tab or page may lie over it.
      const isSeen = !document.hidden && stage.current?.checkVisibility({ visibilityProperty: true })
      // A step is skipped while the carousel can't be seen, but the timer runs on, so the covers
      // resume by themselves.
      if (isSeen) fan.current?.goOnBy(1)
    }, restTime)
    return () => clearInterval(timer)
  }, [mayGoOn, moves])

  // The place may outlast its book: with front at 4 and a list cut to three, this takes the book
  // at 2. An empty list gives index -1 and so no book, which leaves a plain backdrop and no title.
  const frontBook = books[Math.min(front, books.length - 1)]
  // A tap on the cover in front opens its work; a tap on another first brings that one to the
  // front.
  const tap = (book: ReaderFeedCollectionWork, place: number) => {
    // Without a fan the answer is 0 steps, so the tap opens the book and isn't lost.
    const steps = fan.current?.stepsTo(place) ?? 0
    if (steps === 0) return onOpenWork(book)
    fan.current?.goOnBy(steps)
    // Counted as a move of the reader, so the chosen cover gets a full rest in front.
    moved()
  }
  // The first cover is drawn even when the card is out of view, so a card turning into view isn't
  // bare; the others wait. The covers take the given height less 120, but at least 60: a carousel
  // of 246 gives 126, one of 180 gives exactly 60.
  return (
    <div class={styles.carousel} style={{ height: `${height}px` }}>
      <Backdrop cover={frontBook?.coverUrl?.trim() ?? ''} />
      <div class={styles.column}>
        <div class={styles.head}>
          <VarnelTag label={`${text.kindLabel} · ${booklist.tags[0] || text.defaultTagLabel}`} scrimOpacity={0.4} />
          <VarnelTag label={text.bookCount(booklist.bookCount)} scrimOpacity={0.4} icon="library" />
        </div>
        <div ref={stage} class={styles.covers}>
          {books.map((book, place) => (
            <div key={place} class={styles.cover} data-cover>
              <Later isSeen={isInView || place === 0}>
                <VarnelPressable
                  onTap={() => tap(book, place)}
                  aria-label={text.coverSemanticLabel({ title: book.title })}
                  aria-current={place === front}
                >
                  <VarnelBookCover imageUrl={book.coverUrl} title={book.title} height={coverHeight(height)} />
                  <span class={styles.shade} />
                </VarnelPressable>
              </Later>
            </div>
          ))}
        </div>
        <div class={styles.foot}>
          <Title {...props} />
          {frontBook && (
            <div class={styles.current}>
              <span key={frontBook.title} class={styles.currentTitle} dir="auto">
                {frontBook.title}
              </span>
              {books.length > 1 && (
                <span class={styles.dots} aria-hidden="true">
                  {books.map((_, place) => (
                    <span key={place} data-current={place === front} />
                  ))}
                </span>
              )}
            </div>
          )}
        </div>
      </div>
      <div class={styles.more}>
        <VarnelButton
          variant="plainQuiet"
          size="large"
          leadingIcon="more"
          surface={{ foreground: '#fbf7f0' }}
          semanticLabel={menu.moreActionsSemanticLabel({ title: booklist.title })}
          onPressed={props.onMore}
          data-key={`home-trial-booklist-more-${booklist.collectionId}`}
        />
      </div>
    </div>
  )
}

/** What the rows above and below leave of the carousel. */
const coverHeight = (height: number) => Math.max(60, height - 32 - 24 - 40 - 24)

function Title({ booklist, subscriberCount, onOpen }: BooklistCarouselProps) {
  const text = useText(VarnelHomeBooklistText)
  // With no subscribers this is null and is filtered out below, together with an empty owner
  // label, so the dot stands only between two parts that exist.
  const subscribers = subscriberCount > 0 ? text.subscriberCount(subscriberCount) : null
  return (
    <VarnelPressable
      class={styles.title}
      onTap={onOpen}
      aria-label={text.openSemanticLabel({ title: booklist.title })}
      data-key="home-booklist-open"
    >
      <span class={styles.name}>
        <span class={styles.words} dir="auto">
          {booklist.title}
        </span>
        <VarnelIcon name="chevronRight" size={16} color="currentColor" />
      </span>
      <span class={styles.owner}>{[booklist.ownerLabel, subscribers].filter(Boolean).join(' · ')}</span>
    </VarnelPressable>
  )
}
