import { useRef } from 'preact/hooks'
import type { ExploreBanner } from '../../api/explore/banners'
import { VarnelExploreTrendingText } from '../../text/groups/explore/explore-text'
import { useText } from '../../text/use-text'
import { anchorPlace } from '../../ui/banner/anchor-place'
import { BannerRibbon, VarnelBannerCanvas } from '../../ui/banner/varnel-banner-canvas'
import { RibbonCorner } from '../../ui/banner/varnel-corner-ribbon'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { useWidth } from '../../ui/layout/use-width'
import { bannerLabel } from './banner-carousel'
import type { ExploreBanners } from './explore-banners'
import { openBanner } from './open-from-explore'
import styles from './strip-banner.module.css'

/** The one banner over a section, which a reader can close. */
export function StripBanner({ banners }: { readonly banners: ExploreBanners }) {
  const banner = banners.strip
  return banner && <Strip key={banner.id} banner={banner} onDismiss={banners.dismiss} />
}

const crossSizes = { s: [18, 10], m: [22, 12], l: [30, 16] } as const

function Strip({ banner, onDismiss }: { readonly banner: ExploreBanner; readonly onDismiss: () => void }) {
  const text = useText(VarnelExploreTrendingText)
  const strip = useRef<HTMLDivElement>(null)
  const width = useWidth(strip)
  const { title, subtitle, layout, dismiss } = banner
  const face = (
    <span class={styles.face}>
      <span class={styles.title}>{title}</span>
      {subtitle && <span class={styles.subtitle}>{subtitle}</span>}
    </span>
  )
  // A corner that the ribbon leaves free.
  const corner = dismiss?.anchor ?? { x: 1, y: layout?.ribbon ? 1 : -1 }
  const [circle, cross] = crossSizes[dismiss?.size ?? 'm']
  return (
    <div ref={strip} class={styles.strip} data-composed={layout !== null} data-key="explore-strip-banner">
      <VarnelPressable class={styles.card} onTap={() => openBanner(banner)} aria-label={bannerLabel(banner)}>
        {layout ? <VarnelBannerCanvas layout={layout} fallback={face} /> : face}
      </VarnelPressable>
      {layout?.ribbon && (
        <div aria-hidden="true">
          <RibbonCorner>
            <BannerRibbon ribbon={layout.ribbon} bannerWidth={width} />
          </RibbonCorner>
        </div>
      )}
      {dismiss && (
        <div class={styles.corners}>
          <VarnelPressable
            class={styles.dismiss}
            style={layout ? anchorPlace(corner) : { alignSelf: 'center', justifySelf: 'end' }}
            onTap={onDismiss}
            aria-label={text.bannerDismiss}
            data-key="explore-strip-banner-dismiss"
          >
            <span class={styles.circle} style={{ width: circle, height: circle }}>
              <VarnelIcon name="close" size={cross} color="currentColor" />
            </span>
          </VarnelPressable>
        </div>
      )}
    </div>
  )
}
