import type { RefObject } from 'preact'
import { useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks'
import type { Rgb } from '../../../core/cover-colors'
import { VarnelCoverPalette } from '../../../core/cover-palette'
import { VarnelAmbientHeader } from '../../../ui/page/varnel-ambient-header'
import type { FeedItem } from './feed-item'
import styles from './feed-stage.module.css'
import type { HomeFeed } from './home-feed'

interface AmbienceProps {
  readonly feed: HomeFeed
  /** Tells of each frame in which the cards move. */
  readonly stage: RefObject<HTMLElement | null>
}

const around = [-1, 0, 1, 2]
const coverOf = (item: FeedItem | null) => (item?.kind === 'work' ? (item.feedWork.work.coverUrl?.trim() ?? '') : '')

/**
 * The glow behind the cards, in the colours of their covers. Each colour is drawn once; while the cards move, one only fades
 * into the other.
 */
export function Ambience({ feed, stage }: AmbienceProps) {
  const place = useRef<HTMLDivElement>(null)
  const index = feed.pager.index.value
  const glows = around.flatMap((step) => {
    const item = feed.itemAt(index + step)
    return item ? [{ item, index: index + step }] : []
  })
  useLayoutEffect(() => {
    const fade = () => {
      const seen = feed.pager.seenIndex
      for (const glow of place.current!.children) {
        const away = Math.abs(Number((glow as HTMLElement).dataset.index) - seen)
        ;(glow as HTMLElement).style.opacity = String(Math.max(0, 1 - away))
      }
    }
    fade()
    const cards = stage.current!
    cards.addEventListener('scroll', fade, true)
    return () => cards.removeEventListener('scroll', fade, true)
  })
  return (
    <div ref={place} class={styles.ambience}>
      {glows.map((glow) => (
        <div key={glow.item.key} class={styles.glow} data-index={glow.index}>
          <Glow cover={coverOf(glow.item)} />
        </div>
      ))}
    </div>
  )
}

function Glow({ cover }: { readonly cover: string }) {
  const [color, setColor] = useState<Rgb | null>(null)
  useEffect(() => {
    let isWanted = true
    void VarnelCoverPalette.seedOf(cover).then((seed) => isWanted && setColor(seed))
    return () => {
      isWanted = false
    }
  }, [cover])
  return <VarnelAmbientHeader color={color} nextColor={null} progress={0} />
}
