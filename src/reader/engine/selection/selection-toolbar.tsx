/*
 * Shows the actions for a selection in a callout bubble, placed by the anchors, the number of
 * entries, the window and the screen's insets. The row is measured after each render and on each
 * scroll; what it finds hidden at either end sets the row's data attributes and decides whether
 * the button for scrolling on is there. An entry passes its button's place in the window to its
 * action.
 */
import { useEffect, useRef, useState } from 'preact/hooks'
import { reducedMotion } from '../../../platform/motion-preference'
import { screenInsets } from '../../../platform/screen'
import { VarnelReaderSelectionMenuText } from '../../../text/groups/reader/selection-menu-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { CalloutBubble } from './callout-bubble'
import type { ReaderSelectionMenuActions } from './menu-actions'
import styles from './selection-toolbar.module.css'
import { type ToolbarEntry, useToolbarEntries } from './toolbar-entries'
import { readerToolbarPlace, type ToolbarAnchors } from './toolbar-place'

export interface ReaderSelectionToolbarProps {
  readonly anchors: ToolbarAnchors
  readonly actions: ReaderSelectionMenuActions
  /** Null where there is no text to copy. Clears the selection itself. */
  readonly onCopy: (() => void) | null
  /** Clears the selection. */
  readonly onDismiss: () => void
}

/**
 * Pixels that one press of the button scrolls.
 */
const step = 180

/** What can be done with selected text, in one row that scrolls where it is too long. */
export function ReaderSelectionToolbar({ anchors, actions, onCopy, onDismiss }: ReaderSelectionToolbarProps) {
  const entries = useToolbarEntries(actions, onCopy, onDismiss)
  const { more } = useText(VarnelReaderSelectionMenuText)
  const row = useRef<HTMLDivElement>(null)
  const [hidden, setHidden] = useState({ before: false, behind: false })

  const look = () => {
    // The row's last scroll may be told after it has gone.
    if (!row.current) return
    const { scrollLeft, scrollWidth, clientWidth } = row.current
    // Negative in a row that begins at the right.
    const scrolled = Math.abs(scrollLeft)
    const before = scrolled > 4
    // Up to 4 px count as nothing hidden. With 500 px of entries in a row of 300, 180 scrolled
    // leave 20 and the button stays; at 200 it goes.
    const behind = scrollWidth - clientWidth - scrolled > 4
    // The effect below runs after every render, so setting an equal but new object here would
    // render without end.
    if (before !== hidden.before || behind !== hidden.behind) setHidden({ before, behind })
  }
  // Only now there is a layout to look at: the layer around has just come up.
  useEffect(look)
  const scrollOn = () => {
    // Onward is to the left in a mirrored row, where scrollLeft falls from 0.
    const isMirrored = getComputedStyle(row.current!).direction === 'rtl'
    row.current!.scrollBy({
      left: isMirrored ? -step : step,
      behavior: reducedMotion.peek() ? 'instant' : 'smooth',
    })
  }

  // Must stay below the hooks, which have to run in the same order on every render. Without
  // entries there is no row, and look returns early.
  if (entries.length === 0) return null
  const window = { width: innerWidth, height: innerHeight }
  // Reading the insets by value renders the bar again when they change.
  const place = readerToolbarPlace(anchors, entries.length, window, screenInsets.value)
  return (
    <div
      class={styles.place}
      style={{ left: `${place.left}px`, top: `${place.top}px`, '--cell': `${place.cellMinWidth}px` }}
      role="toolbar"
      data-key="reader-selection-primary-bar"
    >
      <CalloutBubble callout={place}>
        <div class={styles.content}>
          <div
            ref={row}
            class={styles.row}
            data-before={hidden.before}
            data-behind={hidden.behind}
            onScroll={look}
            data-key="reader-selection-scroll"
          >
            {entries.map((entry) => (
              <Entry key={entry.name} entry={entry} />
            ))}
          </div>
          {hidden.behind && (
            <button
              type="button"
              class={styles.more}
              aria-label={more}
              onClick={scrollOn}
              data-key="reader-selection-scroll-more"
            >
              <VarnelIcon name="chevronRight" state="active" size={14} color="currentColor" />
            </button>
          )}
        </div>
      </CalloutBubble>
    </div>
  )
}

function Entry({ entry }: { readonly entry: ToolbarEntry }) {
  const { name, icon, label, semanticLabel, onTap } = entry
  // Measured only when tapped, since scrolling the row moves the button.
  const button = useRef<HTMLButtonElement>(null)
  const word = useRef<HTMLSpanElement>(null)
  // A long word is written smaller, not cut.
  useEffect(() => {
    const { style } = word.current!
    // An earlier fit must go first, or the word would be measured at its reduced size.
    style.removeProperty('--fit')
    const { clientWidth, scrollWidth } = word.current!
    // A word of 80 px in a space of 60 gets 0.75; one that fits keeps its normal size.
    if (scrollWidth > clientWidth) style.setProperty('--fit', `${clientWidth / scrollWidth}`)
  }, [label])
  return (
    <div class={styles.cell}>
      <VarnelPressable
        ref={button}
        class={styles.entry}
        onTap={onTap ? () => onTap(button.current!.getBoundingClientRect()) : undefined}
        aria-label={semanticLabel}
        data-key={`reader-selection-${name}`}
      >
        <VarnelIcon name={icon} state="active" size={20} color="currentColor" />
        <span ref={word} class={styles.label}>
          {label}
        </span>
      </VarnelPressable>
    </div>
  )
}
