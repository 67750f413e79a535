import type { ExploreBannerAnchor } from '../../api/explore/banner-layout'

const sides = { '-1': 'start', 0: 'center', 1: 'end' } as const

/** Where an anchor puts something in its cell of a grid. */
export const anchorPlace = ({ x, y }: ExploreBannerAnchor) => ({ justifySelf: sides[x], alignSelf: sides[y] })
