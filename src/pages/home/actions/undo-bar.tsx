/*
 * Shows the offer to undo that Dismissing currently holds, and passes a tap on undo back to it.
 * How long an offer stands is decided there: the bar is drawn for as long as the signal has one.
 */
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelGlassSurface } from '../../../ui/glass/varnel-glass-surface'
import type { Dismissing } from './dismissing'
import styles from './undo-bar.module.css'

interface UndoBarProps {
  readonly dismissing: Dismissing
  /** There is another bar below it. */
  readonly isRaised: boolean
}

/** Gives a reader a few seconds to have back what they have hidden. */
export function UndoBar({ dismissing, isRaised }: UndoBarProps) {
  const text = useText(VarnelHomeTrialText)
  const offer = dismissing.offer.value
  // The outer element stays when there is no offer, so that a screen reader already knows the
  // status region when a message enters it. The key by offer makes a second dismissal a new bar,
  // not the old one with changed words.
  return (
    <div class={isRaised ? `${styles.place} ${styles.raised}` : styles.place} role="status">
      {offer && (
        <div key={offer.key} class={styles.bar}>
          <VarnelGlassSurface>
            <div class={styles.row}>
              <span class={styles.message}>
                {offer.kind === 'booklist' ? text.dismissedCollectionNotice : text.dismissedNotice}
              </span>
              <VarnelPressable class={styles.undo} roomy onTap={dismissing.undo} data-key="home-dismiss-undo">
                {text.undo}
              </VarnelPressable>
            </div>
          </VarnelGlassSurface>
        </div>
      )}
    </div>
  )
}
