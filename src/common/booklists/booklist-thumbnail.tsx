import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import styles from './booklist-thumbnail.module.css'
import { coverColors, type VarnelBooklistCover } from './collection-row'

interface VarnelBooklistThumbnailProps {
  readonly covers: readonly VarnelBooklistCover[]
  /** Of one cover, in pixels. */
  readonly height: number
}

const none: VarnelBooklistCover = { coverUrl: null, sourceLocale: null }

/** Three covers, held like playing cards. Only to look at. */
export const VarnelBooklistThumbnail = ({ covers, height }: VarnelBooklistThumbnailProps) => (
  <span class={styles.fan} style={{ '--height': `${height}px` }} aria-hidden="true">
    {[0, 1, 2].map((place) => (
      <MiniCover key={place} cover={covers[place] ?? none} height={height} />
    ))}
  </span>
)

function MiniCover({ cover, height }: { readonly cover: VarnelBooklistCover; readonly height: number }) {
  return (
    <span class={styles.cover}>
      {cover.coverUrl?.trim() ? (
        <VarnelBookCover imageUrl={cover.coverUrl} height={height} />
      ) : (
        <span
          class={styles.blank}
          style={{ background: coverColors(cover)?.tint }}
          data-small={height * (5 / 7) < 32}
        />
      )}
    </span>
  )
}
