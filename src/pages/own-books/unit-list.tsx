/*
 * Lists a book's chapters in two cards: the front matter, which can be folded away, and the body
 * in a lazy list. The controller's contents supply both parts and the reader's place, and the
 * controller also keeps the fold. Indexes count through the whole book, so a row of the body adds
 * the length of the front matter, and locate subtracts it again. A tap on a row opens the reader
 * at that chapter.
 */
import { useRef } from 'preact/hooks'
import type { PersonalLibraryUnitSummary } from '../../api/own-books/library-book'
import { reducedMotion } from '../../platform/motion-preference'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { scrollerAround } from '../../ui/layout/scroller-around'
import { LazyList } from '../../ui/lists/lazy-list'
import type { PersonalLibraryBookController } from './personal-library-book-controller'
import styles from './unit-list.module.css'

interface Props {
  readonly controller: PersonalLibraryBookController
}

/** A book's chapters, with how far the reader has come. */
export function UnitList({ controller }: Props) {
  const text = useText(PersonalLibraryText)
  const list = useRef<HTMLDivElement>(null)
  const { frontMatter, body, currentIndex } = controller.contents.value
  const isUnfolded = controller.isFrontMatterShown.value

  const locate = () => {
    // With 2 units of front matter and a currentIndex of 6 the place in the body is 4.
    const place = currentIndex - frontMatter.length
    // The chapter is in the front matter. Unfolding brings its row into being, and the list isn't
    // scrolled; if it is unfolded already, nothing happens.
    if (place < 0) {
      if (!isUnfolded) controller.toggleFrontMatter()
      return
    }
    const scroller = list.current && scrollerAround(list.current)
    if (!scroller) return
    // The row before it shows as well.
    const rowHeight = list.current!.offsetHeight / body.length
    // Both tops are measured from the window, so their difference is how far the list lies from
    // the scroller's upper edge, wherever the reader has scrolled to.
    const top = list.current!.getBoundingClientRect().top - scroller.getBoundingClientRect().top
    // The distance is reckoned from an average row height, so the row itself needn't be drawn yet,
    // but rows of very different heights would put it off. With the list 300 pixels down, rows of
    // 48 and place 4, it scrolls by 300 + 3 × 48 = 444. Place 0 stops one row's height above the
    // list. The body can't be empty here, since it holds the current chapter.
    scroller.scrollBy({ top: top + (place - 1) * rowHeight, behavior: reducedMotion.peek() ? 'instant' : 'smooth' })
  }

  return (
    <section class={styles.contents}>
      <header class={styles.heading}>
        <h3 class={styles.title}>{text.directory}</h3>
        {currentIndex >= 0 && (
          <VarnelButton
            label={text.locateCurrent}
            variant="plain"
            size="small"
            onPressed={locate}
            data-key="personal-library-locate"
          />
        )}
      </header>
      {frontMatter.length > 0 && (
        <div class={styles.card}>
          <VarnelPressable
            class={styles.row}
            pressedScale={1}
            onTap={controller.toggleFrontMatter}
            aria-expanded={isUnfolded}
            data-key="personal-library-front-matter"
          >
            <span class={styles.name}>{text.frontMatter}</span>
            <span class={styles.state}>{text.itemCount(frontMatter.length)}</span>
            <span class={styles.chevron}>
              <VarnelIcon name="chevronRight" size={16} color="var(--text-tertiary)" />
            </span>
          </VarnelPressable>
          {isUnfolded &&
            frontMatter.map((unit, index) => (
              <UnitRow key={unit.unitId} controller={controller} unit={unit} index={index} />
            ))}
        </div>
      )}
      <div ref={list} class={styles.card}>
        <LazyList
          count={body.length}
          row={(place) => (
            <UnitRow
              key={body[place]!.unitId}
              controller={controller}
              unit={body[place]!}
              index={frontMatter.length + place}
            />
          )}
        />
      </div>
    </section>
  )
}

/**
 * Serves both cards, so a row can't tell by itself which part it belongs to.
 */
interface UnitRowProps extends Props {
  readonly unit: PersonalLibraryUnitSummary
  /** Among all chapters. */
  readonly index: number
}

function UnitRow({ controller, unit, index }: UnitRowProps) {
  const text = useText(PersonalLibraryText)
  const { currentIndex, currentFraction } = controller.contents.value
  const isCurrent = index === currentIndex
  // Goes by order alone: a chapter that was skipped counts as read once the reader is beyond it.
  // Without a known place currentIndex is -1, and no row is read or current.
  const isRead = index < currentIndex
  const title = text.unitLabel(unit.title, unit.unitNo)
  // The current chapter shows its percentage, so a fraction of 0.5 gives 50. Earlier ones are
  // marked as read, and later ones show their length.
  const state = isCurrent
    ? text.unitReadTo({ percent: Math.round(currentFraction * 100) })
    : isRead
      ? text.unitRead
      : text.charCount({ count: unit.displayCount })
  return (
    <VarnelPressable
      class={styles.row}
      pressedScale={1}
      onTap={() => void controller.read({ unitId: unit.unitId })}
      aria-label={VarnelSemantics.pair(title, state)}
      aria-current={isCurrent || undefined}
      data-read={isRead}
      data-key={`personal-library-unit-${unit.unitId}`}
    >
      <span class={styles.name} dir="auto">
        {title}
      </span>
      {isRead && <VarnelIcon name="check" size={12} color="currentColor" />}
      <span class={styles.state}>{state}</span>
    </VarnelPressable>
  )
}
