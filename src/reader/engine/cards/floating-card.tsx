import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { screenInsets } from '../../../platform/screen'
import { useEscape } from '../../../ui/controls/use-escape'
import type { TextDirection } from '../../look/text-style'
import styles from './floating-card.module.css'
import { floatingMargin, floatingPlace, type VerticalSpan } from './floating-place'

interface FloatingCardProps {
  /** Read out when the card opens. */
  readonly label: string
  readonly anchor: VerticalSpan
  readonly page: VerticalSpan | null
  readonly direction: TextDirection
  /** A touch anywhere else, or the key that closes things. */
  readonly onDismiss: () => void
  readonly children: ComponentChildren
}

const keepFromPage = (event: Event) => event.stopPropagation()

/** A card over everything, beside the words that it belongs to. */
export function FloatingCard({ label, anchor, page, direction, onDismiss, children }: FloatingCardProps) {
  const layer = useRef<HTMLDivElement>(null)
  const card = useRef<HTMLDivElement>(null)

  useLayoutEffect(() => {
    layer.current!.showPopover()
  }, [])
  useEscape(onDismiss)

  useLayoutEffect(() => {
    const { style } = card.current!
    const place = () => {
      const windowHeight = layer.current!.clientHeight
      const { maxHeight, topFor } = floatingPlace({ anchor, page, windowHeight, insets: screenInsets.peek() })
      style.setProperty('--card-room', `${maxHeight}px`)
      style.top = `${topFor(card.current!.offsetHeight)}px`
    }
    place()
    // An explanation that is still on its way makes its card taller.
    const observer = new ResizeObserver(place)
    observer.observe(card.current!)
    return () => observer.disconnect()
  }, [anchor, page])

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape closes it as well.
    // biome-ignore lint/a11y/noStaticElementInteractions: only takes touches away from the page behind.
    <div
      ref={layer}
      popover="auto"
      class={styles.layer}
      onToggle={(event) => event.newState === 'closed' && onDismiss()}
      onTouchStart={keepFromPage}
      onClick={(event) => {
        event.stopPropagation()
        if (event.target === layer.current) onDismiss()
      }}
    >
      <div
        ref={card}
        class={styles.card}
        style={{ insetInline: `${floatingMargin}px` }}
        dir={direction}
        role="dialog"
        aria-label={label}
        tabIndex={-1}
        autofocus
      >
        {children}
      </div>
    </div>
  )
}
