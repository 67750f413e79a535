/*
 * Composes a banner in layers: the background's paint, its picture and scrim, the foreground
 * pictures and then the texts. Each picture reports its own failure, and a single one replaces the
 * whole banner with the fallback until another layout is given. Sizes and offsets are shares
 * turned into `cqw` and `cqh`. The ribbon is a component apart, which needs the banner's width
 * handed in.
 */
import type { ComponentChildren } from 'preact'
import { useEffect, useState } from 'preact/hooks'
import type { ExploreBannerBackground, ExploreBannerLayout, ExploreBannerRibbon } from '../../api/explore/banner-layout'
import { usePicture } from '../images/use-picture'
import { anchorPlace } from './anchor-place'
import { BannerTexts } from './banner-texts'
import styles from './varnel-banner-canvas.module.css'
import { ribbonColors, VarnelCornerRibbon } from './varnel-corner-ribbon'

export interface VarnelBannerCanvasProps {
  layout: ExploreBannerLayout
  /** Stands in for the whole banner when one of its pictures does not come. */
  fallback: ComponentChildren
}

/** Composes a banner from the server's description, filling whatever holds it. */
export function VarnelBannerCanvas({ layout, fallback }: VarnelBannerCanvasProps) {
  // Keeps the failed layout instead of a flag, so that a new one is tried without any reset.
  // Layouts are compared by identity: an equal one built anew counts as new.
  const [failed, setFailed] = useState<ExploreBannerLayout | null>(null)
  if (failed === layout) return <>{fallback}</>
  const onFailed = () => setFailed(layout)
  const { background, foregrounds, textBlock, texts } = layout
  return (
    <div class={styles.canvas}>
      <div style={{ background: paint(background) }} />
      {background.imageUrl && (
        <>
          <BannerPicture class={styles.ground} reference={background.imageUrl} onFailed={onFailed} />
          {background.scrim > 0 && <div style={{ background: `rgb(0 0 0 / ${background.scrim})` }} />}
        </>
      )}
      {foregrounds.map(({ imageUrl, anchor, heightRatio, offsetX, offsetY }, index) => (
        <BannerPicture
          key={index}
          class={styles.foreground}
          reference={imageUrl}
          onFailed={onFailed}
          style={{
            ...anchorPlace(anchor),
            height: `${heightRatio * 100}cqh`,
            insetInlineStart: `${offsetX * 100}cqw`,
            top: `${offsetY * 100}cqh`,
          }}
        />
      ))}
      {texts.length > 0 && <BannerTexts block={textBlock} texts={texts} />}
    </div>
  )
}

interface BannerPictureProps {
  reference: string
  class?: string
  style?: Readonly<Record<string, string>>
  onFailed: () => void
}

function BannerPicture({ reference, onFailed, ...look }: BannerPictureProps) {
  const { state, image } = usePicture(reference)
  // Hangs on the state alone, since `onFailed` is a new function at each drawing of the canvas.
  useEffect(() => {
    if (state === 'failed') onFailed()
  }, [state])
  return image && <img {...image} {...look} alt="" />
}

/**
 * Without a gradient the first colour fills the ground, or nothing does if there is none. A
 * gradient that begins at x 0, y -1 gets `atan2(0cqw, -100cqh)`, which is 180 degrees: from top to
 * bottom.
 */
function paint({ type, colors, beginX, beginY }: ExploreBannerBackground): string | undefined {
  if (type !== 'gradient') return colors[0]
  // From the starting point through the middle, whatever shape the banner has.
  return `linear-gradient(atan2(${-beginX * 100}cqw, ${beginY * 100}cqh), ${colors.join(', ')})`
}

/**
 * The most a ribbon may take of the banner's width: `m` on 300 pixels gives 114.
 */
const ribbonShare = { s: 0.28, m: 0.38, l: 0.5 }

/** The ribbon that a layout asks for, on a banner of this width. */
export function BannerRibbon({ ribbon, bannerWidth }: { ribbon: ExploreBannerRibbon; bannerWidth: number }) {
  return (
    <VarnelCornerRibbon
      label={ribbon.text}
      color={ribbon.color ?? ribbonColors[ribbon.style ?? 'ember']}
      textColor={ribbon.textColor ?? undefined}
      maxWidth={bannerWidth * ribbonShare[ribbon.width]}
    />
  )
}
