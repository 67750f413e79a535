/*
 * Draws a tree of pictures and their words. Columns stack their children in the full width, rows
 * share the width out among them, and a leaf shows one run of the block as a picture or as centred
 * text. The two components call each other down the tree, passing on the width that each node may
 * fill.
 */
import type { ReaderSourceMediaPlacement } from '../../../api/reader/chapter/source-layout'
import { ReaderIllustrationBlock } from '../illustrations/illustration-block'
import { TypesetText } from '../layout/typeset-text'
import {
  readerMediaGap,
  readerMediaImageHeight,
  readerMediaRowGap,
  readerMediaStyle,
  readerMediaWidths,
} from './source-media'
import type { ReaderSourceSetting } from './source-setting'

interface MediaStackProps {
  readonly setting: ReaderSourceSetting
  readonly nodes: readonly ReaderSourceMediaPlacement[]
  readonly width: number
}

/** Pictures and their words, one below the other. */
export const MediaStack = ({ setting, nodes, width }: MediaStackProps) => (
  <div style={{ display: 'grid', gap: `${readerMediaGap}px`, width: `${width}px` }}>
    {nodes.map((node, index) => (
      <MediaNode key={index} setting={setting} node={node} width={width} />
    ))}
  </div>
)

interface MediaNodeProps {
  readonly setting: ReaderSourceSetting
  readonly node: ReaderSourceMediaPlacement
  readonly width: number
}

function MediaNode({ setting, node, width }: MediaNodeProps) {
  // Only groups have an `axis`; a node without one is a leaf that names a run.
  if ('axis' in node) {
    if (node.axis === 'column') return <MediaStack setting={setting} nodes={node.children} width={width} />
    // Widths come in the order of the children and are looked up by index below. They and the gap
    // are reckoned from the same total width.
    const widths = readerMediaWidths(node.children, width)
    const gap = readerMediaRowGap(node.children.length, width)
    return (
      <div style={{ display: 'flex', alignItems: 'flex-start', gap: `${gap}px` }}>
        {node.children.map((child, index) => (
          <MediaNode key={index} setting={setting} node={child} width={widths[index]!} />
        ))}
      </div>
    )
  }
  // `run` is an index into the block's `mediaRuns` and has to lie within it, or taking the run
  // apart throws.
  const { image, text } = setting.block.mediaRuns[node.run]!
  if (image) {
    return (
      <div style={{ width: `${width}px` }}>
        <ReaderIllustrationBlock
          illustration={image}
          height={readerMediaImageHeight(setting, image, width)}
          fit="contain"
        />
      </div>
    )
  }
  const paragraph = setting.paragraph([{ text: text.trim() }], width, readerMediaStyle(setting.style, node.role))
  return <TypesetText paragraph={{ ...paragraph, align: 'center' }} />
}
