import type { Chapter } from './chapter'
import { lampRiver } from './chapters/lamp-river'
import { nightPost } from './chapters/night-post'
import { rainTicket } from './chapters/rain-ticket'
import { twoLighthouses } from './chapters/two-lighthouses'
import { typeMuseum } from './chapters/type-museum'
import { umbrellaShop } from './chapters/umbrella-shop'
import { waterSeller } from './chapters/water-seller'

/** Chapters with everything that the reader can draw, which plain text can't say. */
export const richChapters: readonly Chapter[] = [
  lampRiver,
  nightPost,
  twoLighthouses,
  typeMuseum,
  waterSeller,
  umbrellaShop,
  rainTicket,
]
