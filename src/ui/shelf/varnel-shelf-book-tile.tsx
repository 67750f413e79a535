import { textScale } from '../../platform/screen'
import { useLongPress } from '../controls/use-long-press'
import { VarnelPressable } from '../controls/varnel-pressable'
import { VarnelIcon } from '../icons/varnel-icon'
import { fitWords } from '../type/fit-words'
import styles from './varnel-shelf-book-tile.module.css'
import { VarnelShelfCover } from './varnel-shelf-cover'

export interface VarnelShelfBook {
  readonly id: string
  readonly title: string
  /** Names the whole tile for screen readers. */
  readonly semanticLabel: string
  readonly coverUrl?: string | null
  readonly coverImage?: Blob | null
  /** Printed on the jacket where there is no picture. */
  readonly coverTitle?: string | null
  readonly subtitle?: string | null
  /** A word over the foot of the cover. */
  readonly badge?: string | null
  /** Given while books are being chosen. */
  readonly selected?: boolean | null
}

export interface VarnelShelfBookTileProps {
  book: VarnelShelfBook
  width: number
  showSubtitle?: boolean
  onTap: () => void
  onLongPress?: () => void
  'data-key'?: string
}

/** A book on the shelf with its title under the board. */
export function VarnelShelfBookTile({
  book,
  width,
  showSubtitle,
  onTap,
  onLongPress,
  ...rest
}: VarnelShelfBookTileProps) {
  const hold = useLongPress(onLongPress)
  const { text, share } = fitWords(book.title, width / (12 * textScale.value))
  const isChoosing = typeof book.selected === 'boolean'
  return (
    <VarnelPressable
      {...rest}
      {...hold}
      class={styles.tile}
      style={{ width: `${width}px` }}
      onTap={onTap}
      aria-label={book.semanticLabel}
      aria-pressed={isChoosing ? book.selected! : undefined}
    >
      <span class={styles.cover}>
        <VarnelShelfCover coverUrl={book.coverUrl} coverImage={book.coverImage} title={book.coverTitle} width={width} />
        {book.badge && <span class={styles.badge}>{book.badge}</span>}
        {isChoosing && (
          <span class={styles.mark} data-on={book.selected}>
            {book.selected && <VarnelIcon name="check" size={12} color="var(--on-button-primary)" />}
          </span>
        )}
      </span>
      <span class={styles.title} style={{ '--fit': share }}>
        {text}
      </span>
      {showSubtitle && book.subtitle && <span class={styles.subtitle}>{book.subtitle}</span>}
    </VarnelPressable>
  )
}
