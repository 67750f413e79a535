/*
 * Turns the raw layout of a banner into one that can be drawn. Small readers each take one part
 * and return null for what they can't use; `fromObject` does the same for values that aren't
 * objects, and `usable` drops those nulls from lists. `readBannerLayout` joins the parts: it reads
 * the background first and gives up without one, while the other parts may be missing or fall back
 * to defaults.
 */
import { isJsonObject, type Json, jsonDoubleOrNull, jsonIntOrNull, jsonString, jsonText } from '../../core/json'
import { type Field, trimmedOrNull, word } from '../../core/model'
import type {
  BannerColor,
  ExploreBannerAnchor,
  ExploreBannerBackground,
  ExploreBannerForeground,
  ExploreBannerLayout,
  ExploreBannerRibbon,
  ExploreBannerText,
  ExploreBannerTextBlock,
} from './banner-layout'

// A banner never fails: what can't be used of a layout is left out, and only without a ground is there no layout.

const point = (x: -1 | 0 | 1, y: -1 | 0 | 1): ExploreBannerAnchor => ({ x, y })

/**
 * x runs from -1 at the left to 1 at the right, y from -1 at the top to 1 at the bottom.
 */
const anchors: ReadonlyMap<string, ExploreBannerAnchor> = new Map([
  ['top_left', point(-1, -1)],
  ['top_center', point(0, -1)],
  ['top_right', point(1, -1)],
  ['center_left', point(-1, 0)],
  ['center', point(0, 0)],
  ['center_right', point(1, 0)],
  ['bottom_left', point(-1, 1)],
  ['bottom_center', point(0, 1)],
  ['bottom_right', point(1, 1)],
])

/** Where a gradient begins; any other runs down. */
const beginnings: ReadonlyMap<string, ExploreBannerAnchor> = new Map([
  ['to_right', point(-1, 0)],
  ['to_left', point(1, 0)],
  ['to_top', point(0, 1)],
  ['to_bottom_right', point(-1, -1)],
  ['to_bottom_left', point(1, -1)],
  ['to_top_right', point(-1, 1)],
  ['to_top_left', point(1, 1)],
])

export const topRight = point(1, -1)

export const bannerAnchor = (name: string, fallback: ExploreBannerAnchor): ExploreBannerAnchor =>
  anchors.get(name) ?? fallback

const size = word('size', ['s', 'm', 'l'], 'm')

/**
 * Takes six or eight hex digits after the #, in either case, with spaces around them cut off. The
 * short form "#fff" and names such as "red" give null.
 */
function color(value: unknown): BannerColor | null {
  const text = jsonText(value)?.trim() ?? ''
  return /^#([\da-f]{6}|[\da-f]{8})$/i.test(text) ? text : null
}

/** A number between two bounds. */
const within =
  (key: string, least: number, most: number, fallback: number): Field<number> =>
  (map) =>
    Math.min(most, Math.max(least, jsonDoubleOrNull(map, key) ?? fallback))

/** Pictures come over a safe connection or with the app. */
const picture: Field<string | null> = (map) => {
  const reference = trimmedOrNull('image_url')(map)
  return reference && /^(https:\/\/|asset:assets\/)/.test(reference) ? reference : null
}

/** What can be used of a list, as far as there is room for it. */
const usable = <T>(value: unknown, read: (item: unknown) => T | null, most = Number.POSITIVE_INFINITY): T[] =>
  (Array.isArray(value) ? value : []).flatMap((item) => read(item) ?? []).slice(0, most)

const fromObject =
  <T>(read: Field<T | null>) =>
  (value: unknown): T | null =>
    isJsonObject(value) ? read(value) : null

const background = fromObject((map): ExploreBannerBackground | null => {
  const type = word('type', ['solid', 'gradient', 'image'], null)(map)
  // The limit counts usable colours only: of four entries with a broken first one, the other three
  // remain.
  const colors = usable(map.colors, color, 3)
  const imageUrl = type === 'image' ? picture(map) : null
  // A picture can stand without colours, but a solid or gradient ground needs at least one.
  if (type === null || (type === 'image' ? imageUrl === null : colors.length === 0)) return null
  const begin = beginnings.get(jsonString(map, 'direction')) ?? point(0, -1)
  // A gradient of a single colour has nothing to run to, so it becomes solid.
  return {
    type: type === 'gradient' && colors.length < 2 ? 'solid' : type,
    colors,
    beginX: begin.x,
    beginY: begin.y,
    imageUrl,
    scrim: within('scrim', 0, 0.6, 0)(map),
  }
})

/**
 * Only the picture is essential. The rest falls back to bottom right, full height and no shift,
 * and numbers out of bounds are pulled in: a height ratio of 2 becomes 1.2.
 */
const foreground = fromObject((map): ExploreBannerForeground | null => {
  const imageUrl = picture(map)
  if (!imageUrl) return null
  return {
    imageUrl,
    anchor: bannerAnchor(jsonString(map, 'anchor'), point(1, 1)),
    heightRatio: within('height_ratio', 0.1, 1.2, 1)(map),
    offsetX: within('offset_x', -0.5, 0.5, 0)(map),
    offsetY: within('offset_y', -0.5, 0.5, 0)(map),
  }
})

const textBlock = (map: Json): ExploreBannerTextBlock => ({
  anchor: bannerAnchor(jsonString(map, 'anchor'), point(-1, 0)),
  widthRatio: within('width_ratio', 0.3, 1, 0.6)(map),
  align: word('align', ['start', 'center', 'end'], 'start')(map),
})

/**
 * Serves both as the list of allowed words and as the order in which the texts of a layout come
 * out.
 */
const roles = ['eyebrow', 'title', 'subtitle', 'cta'] as const

const bannerText = fromObject((map): ExploreBannerText | null => {
  const role = word('role', roles, null)(map)
  const [text, textColor] = [trimmedOrNull('text')(map), color(map.color)]
  if (!role || !text || !textColor) return null
  const isLong = role === 'title' || role === 'subtitle'
  // For a title or subtitle, an absent number gives 2 lines, 5 gives 3 and 0 gives 1; the other
  // roles have one line.
  const maxLines = isLong ? Math.min(3, Math.max(1, jsonIntOrNull(map, 'max_lines') ?? 2)) : 1
  return { role, text, color: textColor, size: size(map), maxLines, fill: role === 'cta' ? color(map.fill) : null }
})

const ribbon = fromObject((map): ExploreBannerRibbon | null => {
  const text = trimmedOrNull('text')(map)
  // `color` may hold a hex colour or a style word. "#aabbcc" sets `color` and leaves `style` null,
  // "gold" does the reverse, and an unknown word falls back to the ember style.
  const own = color(map.color)
  if (!text) return null
  return {
    text,
    style: own ? null : word('color', ['ink', 'gold', 'ember'], 'ember')({ color: jsonString(map, 'color').trim() }),
    color: own,
    textColor: color(map.text_color),
    width: word('width', ['s', 'm', 'l'], 'm')(map),
  }
})

export const readBannerLayout = fromObject((map): ExploreBannerLayout | null => {
  const ground = background(map.background)
  // A layout without a version counts as version 1; one of version 2 gives null.
  if (!ground || (jsonIntOrNull(map, 'version') ?? 1) !== 1) return null
  // Of several texts with the same role the first usable one wins: cta, title, title comes out as
  // the first title, then the cta.
  const texts = usable(map.texts, bannerText)
  return {
    background: ground,
    foregrounds: usable(map.foregrounds, foreground, 3),
    textBlock: textBlock(isJsonObject(map.text_block) ? map.text_block : {}),
    texts: roles.flatMap((role) => texts.find((it) => it.role === role) ?? []),
    ribbon: ribbon(map.ribbon),
  }
})
