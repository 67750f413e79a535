/*
 * Draws a banner's texts in one column, placed by its anchor, and scales the column down when it
 * is taller than its room. An observer measures both elements and writes the scale straight into
 * the column's style, so no new drawing is needed.
 */
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { ExploreBannerText, ExploreBannerTextBlock } from '../../api/explore/banner-layout'
import { anchorPlace } from './anchor-place'
import styles from './banner-texts.module.css'

const fonts = {
  eyebrow: { s: '500 var(--ui-text6)', m: '500 var(--ui-text6)', l: '500 var(--ui-text5)' },
  title: { s: '700 var(--ui-text4)', m: '700 var(--ui-text3)', l: '700 var(--ui-text2)' },
  subtitle: { s: '400 var(--ui-text6)', m: '400 var(--ui-text5)', l: '400 var(--ui-text4)' },
  cta: { s: '500 var(--ui-text6)', m: '500 var(--ui-text5)', l: '500 var(--ui-text5)' },
}

export interface BannerTextsProps {
  block: ExploreBannerTextBlock
  texts: readonly ExploreBannerText[]
}

/** The banner's texts in one column, which shrinks as a whole when the banner is too low for it. */
export function BannerTexts({ block, texts }: BannerTextsProps) {
  const room = useRef<HTMLDivElement>(null)
  const column = useRef<HTMLDivElement>(null)
  const { x, y } = block.anchor

  useLayoutEffect(() => {
    const shrink = () => {
      // `x` counts from the start of the line, a transform's origin from the left. In
      // right-to-left writing an `x` of -1 becomes 1 and the origin 100%, the right edge.
      const towardsRight = getComputedStyle(column.current!).direction === 'rtl' ? -x : x
      // `offsetHeight` ignores transforms, so an earlier scale does not distort the next one. A
      // room of 90 and a column of 120 give 0.75; a lower column stays at 1.
      const scale = Math.min(1, room.current!.clientHeight / column.current!.offsetHeight)
      Object.assign(column.current!.style, {
        scale: `${scale}`,
        transformOrigin: `${(towardsRight + 1) * 50}% ${(y + 1) * 50}%`,
      })
    }
    // Told at once, too, when the frame is laid out.
    const observer = new ResizeObserver(shrink)
    observer.observe(room.current!)
    observer.observe(column.current!)
    // A new anchor starts a new observer; the old one would go on writing the old origin.
    return () => observer.disconnect()
  }, [x, y])

  return (
    <div ref={room} class={styles.room}>
      <div
        ref={column}
        class={styles.column}
        style={{
          width: `${block.widthRatio * 100}%`,
          ...anchorPlace(block.anchor),
          alignItems: block.align,
          textAlign: block.align,
        }}
      >
        {texts.map(({ role, text, color, size, maxLines, fill }) => (
          <p
            key={role}
            class={styles.text}
            data-role={role}
            data-filled={fill !== null}
            style={{ background: fill ?? undefined }}
          >
            <span style={{ color, font: fonts[role][size], WebkitLineClamp: maxLines }}>{text}</span>
          </p>
        ))}
      </div>
    </div>
  )
}
