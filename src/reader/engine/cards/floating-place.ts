import type { ScreenInsets } from '../../../platform/screen'

/** Edges in the window, in pixels. */
export interface VerticalSpan {
  readonly top: number
  readonly bottom: number
}

interface Surroundings {
  /** The words or the badge that the card belongs to. */
  readonly anchor: VerticalSpan
  /** What is seen of the page. */
  readonly page: VerticalSpan | null
  readonly windowHeight: number
  readonly insets: ScreenInsets
}

/** From the window's edges, and from the words. */
export const floatingMargin = 20
const gap = 8

/** The most a floating card may take, and where one of a height stands: below its words, else above, else in between. */
export function floatingPlace({ anchor, page, windowHeight, insets }: Surroundings) {
  const foot = windowHeight - insets.bottom - floatingMargin
  const top = Math.max(insets.top + floatingMargin, page?.top ?? 0)
  const bottom = Math.min(foot, page?.bottom ?? foot)
  return {
    maxHeight: Math.max(0, foot - top),
    topFor(height: number): number {
      if (anchor.bottom + gap + height <= bottom) return anchor.bottom + gap
      const above = anchor.top - gap - height
      return above >= top ? above : Math.max(top, bottom - height)
    },
  }
}
