import { PlainTabs } from './plain-tabs'
import { SectionTabs } from './section-tabs'
import { SegmentedTabs } from './segmented-tabs'
import { TitleTabs } from './title-tabs'

export interface VarnelTabItem {
  readonly label: string
  /** A count or a short note after the label. */
  readonly trailing?: string
}

/**
 * `segmented`: a thumb that slides in a track, to switch modes. `plain`: words in a row, to filter. `title`: the names of
 * whole pages. `section`: the parts of a page, with an ink stroke under the one that shows.
 */
export type VarnelTabsLook = 'segmented' | 'plain' | 'title' | 'section'

export interface TabsProps {
  readonly items: readonly VarnelTabItem[]
  readonly index: number
  /** Only segmented tabs do without it: they are then disabled. */
  readonly onChanged?: (index: number) => void
  /** What the tabs choose between, for screen readers. */
  readonly semanticLabel?: string
  readonly 'data-key'?: string
}

export interface VarnelTabsProps extends Omit<TabsProps, 'items'> {
  readonly items: readonly (string | VarnelTabItem)[]
  readonly look: VarnelTabsLook
  /** Segmented tabs fill the width; dense ones are smaller and as wide as their words. */
  readonly size?: 'regular' | 'dense'
  /** Segmented tabs without a track of their own, for a glass ground. */
  readonly glass?: boolean
}

/** The owner keeps the index and hands in the new one. */
export function VarnelTabs({ look, items, size, glass, ...rest }: VarnelTabsProps) {
  const tabs = { ...rest, items: items.map((item) => (typeof item === 'string' ? { label: item } : item)) }
  switch (look) {
    case 'segmented':
      return <SegmentedTabs {...tabs} size={size} glass={glass} />
    case 'plain':
      return <PlainTabs {...tabs} />
    case 'title':
      return <TitleTabs {...tabs} />
    case 'section':
      return <SectionTabs {...tabs} />
  }
}
