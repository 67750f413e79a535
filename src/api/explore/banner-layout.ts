/** "#rrggbb" or "#rrggbbaa", which styles take as it is. */
export type BannerColor = string

/** Where something lies in the banner: -1 is the start or top edge, 1 the end or bottom edge. */
export interface ExploreBannerAnchor {
  readonly x: -1 | 0 | 1
  readonly y: -1 | 0 | 1
}

export interface ExploreBannerBackground {
  readonly type: 'solid' | 'gradient' | 'image'
  readonly colors: readonly BannerColor[]
  /** Where a gradient begins, -1 being left or top in every reading direction; it ends at the opposite point. */
  readonly beginX: number
  readonly beginY: number
  readonly imageUrl: string | null
  /** The opacity of the black veil over the image. */
  readonly scrim: number
}

export interface ExploreBannerForeground {
  readonly imageUrl: string
  readonly anchor: ExploreBannerAnchor
  /** Shares of the banner's height, width and height. */
  readonly heightRatio: number
  readonly offsetX: number
  readonly offsetY: number
}

export interface ExploreBannerTextBlock {
  readonly anchor: ExploreBannerAnchor
  readonly widthRatio: number
  readonly align: 'start' | 'center' | 'end'
}

export type ExploreBannerSize = 's' | 'm' | 'l'

export interface ExploreBannerText {
  readonly role: 'eyebrow' | 'title' | 'subtitle' | 'cta'
  readonly text: string
  readonly color: BannerColor
  readonly size: ExploreBannerSize
  readonly maxLines: number
  /** The pill behind a call to action. */
  readonly fill: BannerColor | null
}

export interface ExploreBannerRibbon {
  readonly text: string
  /** Null when a colour of its own is given. */
  readonly style: 'ink' | 'gold' | 'ember' | null
  readonly color: BannerColor | null
  readonly textColor: BannerColor | null
  readonly width: ExploreBannerSize
}

/** How the server wants a banner composed. */
export interface ExploreBannerLayout {
  readonly background: ExploreBannerBackground
  readonly foregrounds: readonly ExploreBannerForeground[]
  readonly textBlock: ExploreBannerTextBlock
  /** At most one of each role, in the order in which they stand. */
  readonly texts: readonly ExploreBannerText[]
  readonly ribbon: ExploreBannerRibbon | null
}
