import type { ComponentChildren } from 'preact'
import { useRef } from 'preact/hooks'
import { VarnelFormat } from '../../text/format'
import { VarnelSemantics } from '../../text/semantics'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { useWidth } from '../../ui/layout/use-width'
import { VarnelShelfCover } from '../../ui/shelf/varnel-shelf-cover'
import { VarnelWoodPlank } from '../../ui/shelf/varnel-wood-plank'
import styles from './booklist-shelf-card.module.css'
import type { VarnelBooklistCover } from './collection-row'

/** A sheet of paper, for cards about booklists. */
export const VarnelCollectionPaper = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={styles.paper}>{children}</div>
)

interface VarnelBooklistShelfCardProps {
  readonly title: string
  readonly bookCount: number
  /** The first three stand on the card. */
  readonly covers: readonly VarnelBooklistCover[]
  readonly curator?: string | null
  readonly badge?: string | null
  /** On the same paper, below what can be tapped. */
  readonly footer?: ComponentChildren
  readonly onTap: () => void
  /** Until the browser has said how wide the card is; a wrong one has it laid out twice. */
  readonly expectedWidth?: number
  readonly 'data-key'?: string
}

/** From the card's edge to what stands on it, in pixels. */
const edge = 16
/** Covers stand this far apart, in parts of their width. */
const step = 0.55

/** A booklist: three of its books in a niche, and what it is called. */
export function VarnelBooklistShelfCard(props: VarnelBooklistShelfCardProps) {
  const { title, bookCount, covers, curator, badge, footer, onTap, expectedWidth = 350 } = props
  const card = useRef<HTMLDivElement>(null)
  const width = useWidth(card, expectedWidth)
  const coverWidth = Math.min(84, Math.max(56, (width - 2 * edge) * 0.25))
  const nicheWidth = coverWidth * 2.1
  const shown = covers.slice(0, 3)
  const row = shown.length > 0 ? coverWidth * (1 + step * (shown.length - 1)) : 0
  const slots = shown.map((_, place) => ({
    left: edge + (nicheWidth - row) / 2 + place * step * coverWidth,
    width: coverWidth,
  }))
  const surfaceTop = coverWidth * 1.4 - 5
  const count = VarnelFormat.count(bookCount)
  const spoken = [curator, count, badge].reduce<string>(
    (all, part) => (part?.trim() ? VarnelSemantics.pair(all, part.trim()) : all),
    title,
  )
  return (
    <VarnelCollectionPaper>
      <div ref={card}>
        <VarnelPressable
          class={styles.card}
          pressedScale={0.99}
          onTap={onTap}
          aria-label={spoken}
          data-key={props['data-key']}
        >
          <span class={styles.niche} style={{ height: `${surfaceTop + edge + 33}px` }}>
            <VarnelWoodPlank surfaceTop={surfaceTop + edge} slots={slots}>
              {shown.map(({ coverUrl }, place) => (
                <span key={place} class={styles.cover} style={{ insetInlineStart: `${slots[place]!.left}px` }}>
                  <VarnelShelfCover coverUrl={coverUrl} width={coverWidth} clipAtBase />
                </span>
              ))}
            </VarnelWoodPlank>
          </span>
          <span
            class={styles.words}
            style={{ 'margin-inline-start': `${nicheWidth + 2 * edge}px`, 'min-height': `${surfaceTop}px` }}
          >
            <span class={styles.title} dir="auto">
              {title}
            </span>
            {curator?.trim() && <span class={styles.curator}>{curator.trim()}</span>}
            <span class={styles.facts}>
              <VarnelIcon name="library" size={14} color="currentColor" />
              {count}
              {badge?.trim() && <VarnelTag label={badge.trim()} muted />}
            </span>
          </span>
        </VarnelPressable>
      </div>
      {footer}
    </VarnelCollectionPaper>
  )
}
