import { useEffect, useRef, useState } from 'preact/hooks'
import type { ExploreBanner } from '../../api/explore/banners'
import { reducedMotion } from '../../platform/motion-preference'
import { VarnelSemantics } from '../../text/semantics'
import { BannerRibbon, VarnelBannerCanvas } from '../../ui/banner/varnel-banner-canvas'
import { RibbonCorner } from '../../ui/banner/varnel-corner-ribbon'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { useWidth } from '../../ui/layout/use-width'
import styles from './banner-carousel.module.css'
import { openBanner } from './open-from-explore'

/** Each banner stands this long, in milliseconds. */
const standing = 5000

export const bannerLabel = ({ title, subtitle }: ExploreBanner) =>
  subtitle ? VarnelSemantics.pair(title, subtitle) : title

/** Banners side by side. They move on by themselves, unless somebody holds them or wants less motion. */
export function BannerCarousel({ banners }: { readonly banners: readonly ExploreBanner[] }) {
  const track = useRef<HTMLDivElement>(null)
  const width = useWidth(track)
  const [shown, setShown] = useState(0)
  const place = Math.min(shown, banners.length - 1)
  const ribbon = banners[place]?.layout?.ribbon
  useAdvance(track, banners.length)
  const follow = () => {
    const { scrollLeft, clientWidth } = track.current!
    // While the width changes, the scroll place still belongs to the old one.
    if (clientWidth === width && width > 0) setShown(Math.round(Math.abs(scrollLeft) / width))
  }
  return (
    <div class={styles.carousel} data-key="explore-banners">
      <div ref={track} class={styles.track} onScroll={follow}>
        {banners.map((banner, index) => (
          <VarnelPressable
            key={banner.id}
            class={styles.slide}
            pressedScale={1}
            onTap={() => openBanner(banner)}
            aria-label={bannerLabel(banner)}
          >
            <Slide banner={banner} place={index} />
          </VarnelPressable>
        ))}
      </div>
      <span class={styles.dots} aria-hidden="true">
        {banners.map(({ id }, index) => (
          <span key={id} data-current={index === place} />
        ))}
      </span>
      {ribbon && (
        <div key={banners[place]!.id} class={styles.ribbon} aria-hidden="true">
          <RibbonCorner>
            <BannerRibbon ribbon={ribbon} bannerWidth={width} />
          </RibbonCorner>
        </div>
      )}
    </div>
  )
}

function useAdvance(track: { readonly current: HTMLElement | null }, count: number) {
  useEffect(() => {
    const row = track.current!
    if (count < 2) return
    let isHeld = false
    let since = Date.now()
    const hold = () => {
      isHeld = true
    }
    const release = () => {
      isHeld = false
      since = Date.now()
    }
    const advance = () => {
      const isSeen = !document.hidden && row.checkVisibility({ visibilityProperty: true })
      if (isHeld || !isSeen || reducedMotion.peek() || row.matches(':hover, :focus-within')) since = Date.now()
      if (Date.now() - since < standing) return
      since = Date.now()
      const next = (Math.round(Math.abs(row.scrollLeft) / row.clientWidth) + 1) % count
      const direction = getComputedStyle(row).direction === 'rtl' ? -1 : 1
      row.scrollTo({ left: direction * next * row.clientWidth, behavior: 'smooth' })
    }
    const timer = setInterval(advance, 500)
    row.addEventListener('touchstart', hold, { passive: true })
    row.addEventListener('touchend', release)
    row.addEventListener('touchcancel', release)
    return () => {
      clearInterval(timer)
      row.removeEventListener('touchstart', hold)
      row.removeEventListener('touchend', release)
      row.removeEventListener('touchcancel', release)
    }
  }, [count])
}

const grounds = ['#fdf1e6, #faddc0', '#f6efe3, #d9c9ae', '#faddc0, #f0a972']

function Slide({ banner, place }: { readonly banner: ExploreBanner; readonly place: number }) {
  const { title, subtitle, layout } = banner
  const plain = (
    <span class={styles.plain} style={{ background: `linear-gradient(to bottom right, ${grounds[place % 3]})` }}>
      <span class={styles.title}>{title}</span>
      {subtitle && <span class={styles.subtitle}>{subtitle}</span>}
      <span class={styles.mark}>
        <VarnelIcon name="library" size={40} color="#f0a972" />
      </span>
    </span>
  )
  return layout ? <VarnelBannerCanvas layout={layout} fallback={plain} /> : plain
}
