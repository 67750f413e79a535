import { type Json, jsonMap, jsonText } from '../../core/json'
import {
  list,
  type ModelOf,
  model,
  objectOrNull,
  text,
  trimmed,
  trimmedOrNull,
  unlessFalse,
  word,
} from '../../core/model'
import type { ExploreBannerAnchor } from './banner-layout'
import { bannerAnchor, readBannerLayout, topRight } from './read-banner-layout'

/** The screens that have banners at their top. */
export type ExploreBannerPlacement = 'explore_find_books' | 'explore_trending' | 'explore_discussion'

/** Where a tap on a banner leads. */
export type ExploreBannerTarget =
  { readonly type: 'work' | 'collection'; readonly id: string } | { readonly type: 'url'; readonly url: string }

/** The cross with which a reader closes a banner. */
export interface ExploreBannerDismiss {
  readonly size: 's' | 'm' | 'l'
  /** Null where the banner itself knows a free corner. */
  readonly anchor: ExploreBannerAnchor | null
}

function secureAddress(value: unknown): string | null {
  const address = jsonText(value)?.trim() ?? ''
  return /^https:/i.test(address) && URL.canParse(address) ? address : null
}

function target(map: Json): ExploreBannerTarget | null {
  const type = word('type', ['work', 'collection', 'url'], null)(map)
  if (type === null) return null
  if (type === 'url') {
    const url = secureAddress(map.url)
    return url ? { type, url } : null
  }
  const id = trimmedOrNull('id')(map)
  return id ? { type, id } : null
}

/** Null when the banner can't be closed; banners without a layout always can. */
function dismiss({ layout }: Json): ExploreBannerDismiss | null {
  const map = readBannerLayout(layout) ? jsonMap(layout, 'dismiss') : {}
  const { enabled = null } = map
  if (enabled !== null && jsonText(enabled) !== 'true') return null
  const anchor = trimmedOrNull('anchor')(map)
  return {
    size: word('size', ['s', 'm', 'l'], 'm')(map),
    anchor: anchor === null ? null : bannerAnchor(anchor, topRight),
  }
}

export const ExploreBanner = model({
  id: text('banner_id'),
  title: trimmed('title'),
  subtitle: trimmedOrNull('subtitle'),
  /** Null when the server gives none that this app understands: then title and subtitle stand alone. */
  layout: ({ layout }) => readBannerLayout(layout),
  dismiss,
  target: objectOrNull('target', target),
})
export interface ExploreBanner extends ModelOf<typeof ExploreBanner> {}

export const ExploreBannerListResponse = model({
  items: list('items', ExploreBanner, ({ id, title }) => id !== '' && title !== ''),
  /** False when this place is to have no banner at all. */
  isVisible: unlessFalse('visible'),
})
export interface ExploreBannerListResponse extends ModelOf<typeof ExploreBannerListResponse> {}
