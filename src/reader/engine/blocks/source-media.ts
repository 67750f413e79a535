/*
 * Decides how a block's pictures and texts stand together, and how much room they take. The
 * arrangement is a tree: its leaves name media runs by index, its groups are rows or columns.
 * Height is found by walking down it, with readerMediaHeight and readerMediaStackHeight calling
 * each other; a row splits its width by weight, a column hands it on whole. The walk looks runs up
 * unchecked, so a tree from the source has to pass coversAll first.
 */
import type { ReaderIllustration, ReaderMediaRun } from '../../../api/reader/chapter/illustration'
import type { ReaderSourceMediaPlacement } from '../../../api/reader/chapter/source-layout'
import type { TextStyle } from '../../look/text-style'
import { readerPictureAspect } from '../pagination/illustration-height'
import type { ReaderSourceSetting } from './source-setting'

export const readerMediaGap = 8

const hasContent = ({ image, text }: ReaderMediaRun) => image !== null || text.trim() !== ''

/** How a block's pictures and texts stand to each other: as in the source edition, else by a usual arrangement. */
export function readerMediaPlacements({
  block,
  sourceLayout,
}: ReaderSourceSetting): readonly ReaderSourceMediaPlacement[] {
  const { mediaRuns, format } = block
  const layout = sourceLayout?.mediaLayout ?? []
  // The source's arrangement is taken whole or not at all; one bad node brings back the usual
  // arrangement for the entire block.
  if (layout.length > 0 && coversAll(layout, mediaRuns)) return layout
  // Indexes are kept instead of runs, because a placement names its run by its place in mediaRuns.
  const filled = mediaRuns.flatMap((run, index) => (hasContent(run) ? [index] : []))
  // The parts of a formula stay in order one below another, neither paired nor made captions.
  if (format.blockKind === 'formula') return filled.map((run) => ({ run, role: null, weight: 1 }))
  return inPairs(filled, mediaRuns)
}

/** Whether an arrangement has a place for everything, and only one. */
function coversAll(layout: readonly ReaderSourceMediaPlacement[], runs: readonly ReaderMediaRun[]): boolean {
  const placed = new Set<number>()
  const isSound = (node: ReaderSourceMediaPlacement): boolean => {
    // A group without children is refused; as a row its height would be the maximum of nothing,
    // which is -Infinity.
    if ('axis' in node) return node.children.length > 0 && node.children.every(isSound)
    if (node.run >= runs.length || placed.has(node.run)) return false
    placed.add(node.run)
    return true
  }
  // The walk must come first, since it fills the set that the second half reads. A run with
  // neither picture nor text may be left out.
  return layout.every(isSound) && runs.every((run, index) => placed.has(index) || !hasContent(run))
}

/** Pictures by twos; a text is the caption of what comes before it. */
function inPairs(indexes: readonly number[], runs: readonly ReaderMediaRun[]): readonly ReaderSourceMediaPlacement[] {
  const placements: ReaderSourceMediaPlacement[] = []
  let pair: ReaderSourceMediaPlacement[] = []
  const closePair = () => {
    if (pair.length > 0) placements.push({ axis: 'row', weight: 1, children: pair })
    // The row just pushed keeps the old array, so the next pair needs a new one.
    pair = []
  }
  // Pictures 0, 1 and 2 followed by text 3 become a row of 0 and 1, a row of 2 alone, and caption
  // 3.
  for (const run of indexes) {
    if (runs[run]!.image) {
      pair.push({ run, role: null, weight: 1 })
      if (pair.length === 2) closePair()
    } else {
      closePair()
      placements.push({ run, role: 'caption', weight: 1 })
    }
  }
  closePair()
  return placements
}

/** The gap between things side by side; it gives way where they are many. */
export const readerMediaRowGap = (count: number, width: number): number =>
  count < 2 ? 0 : Math.min(readerMediaGap, width / count / 2)

export function readerMediaWidths(children: readonly ReaderSourceMediaPlacement[], width: number): readonly number[] {
  // Things side by side have one gap fewer than their count. At a width of 300, weights 1 and 2
  // share 292 after a gap of 8, about 97 and 195.
  const free = Math.max(0, width - readerMediaRowGap(children.length, width) * (children.length - 1))
  const weights = children.reduce((sum, { weight }) => sum + weight, 0)
  return children.map(({ weight }) => (free * weight) / weights)
}

export function readerMediaStyle(style: TextStyle, role: string | null): TextStyle {
  if (role === 'figure_number') return { ...style, fontWeight: 600 }
  return role === 'caption' ? { ...style, italic: true } : style
}

/**
 * A picture fills its width until it gets too tall. With an em of 16 and a width of 300, an aspect
 * of 1.5 gives 200, while a square one stops at 256, or at 192 in a formula.
 */
export const readerMediaImageHeight = (
  { em, block }: ReaderSourceSetting,
  image: ReaderIllustration,
  width: number,
): number => Math.min(width / readerPictureAspect(image), em * (block.format.blockKind === 'formula' ? 12 : 16))

export function readerMediaHeight(
  setting: ReaderSourceSetting,
  node: ReaderSourceMediaPlacement,
  width: number,
): number {
  if ('axis' in node) {
    if (node.axis === 'column') return readerMediaStackHeight(setting, node.children, width)
    const widths = readerMediaWidths(node.children, width)
    return Math.max(...node.children.map((child, index) => readerMediaHeight(setting, child, widths[index]!)))
  }
  // A run with both picture and text counts as a picture here, and its text adds no height.
  const { image, text } = setting.block.mediaRuns[node.run]!
  if (image) return readerMediaImageHeight(setting, image, width)
  return setting.heightOf([{ text: text.trim() }], width, readerMediaStyle(setting.style, node.role))
}

/**
 * Three nodes of 50 take 166 with their two gaps; no nodes take 0.
 */
export const readerMediaStackHeight = (
  setting: ReaderSourceSetting,
  nodes: readonly ReaderSourceMediaPlacement[],
  width: number,
): number =>
  nodes.reduce(
    (sum, node) => sum + readerMediaHeight(setting, node, width),
    readerMediaGap * Math.max(0, nodes.length - 1),
  )
