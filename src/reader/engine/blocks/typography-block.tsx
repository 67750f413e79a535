/*
 * Picks the component for a paragraph that isn't running text, by the kind that readerBlockKind
 * finds in its format. Without a format or a kind it draws nothing.
 */
import type { ReaderLinkPayload } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import type { ReaderBlockSlice } from '../values/text-page'
import { readerBlockKind } from './block-kind'
import { ExternalMediaCard, InternalJump } from './link-blocks'
import { ReaderSourceBlockView } from './source-block'
import { ReaderTableCard } from './table-card'
import styles from './typography-block.module.css'

export interface ReaderTypographyBlockProps {
  readonly block: ReaderBlockSlice
  readonly spec: ReaderTextLayoutSpec
  readonly onInternalJump?: (link: ReaderLinkPayload) => void
}

/** A paragraph that is not running text, in the height that its page keeps for it. */
export function ReaderTypographyBlock({ block, spec, onInternalJump }: ReaderTypographyBlockProps) {
  const { format, blockText, blockHeight } = block
  const found = format && readerBlockKind(format)
  if (!found) return null
  // Without a kept height the style is left out, and the box grows with its content. The table
  // card gets the null itself and does the same.
  const height = blockHeight === null ? undefined : `${blockHeight}px`
  switch (found.kind) {
    case 'internalJump':
      return <InternalJump link={found.link} body={blockText.trim()} spec={spec} onJump={onInternalJump} />
    case 'externalMedia':
      return <ExternalMediaCard link={found.link} body={blockText.trim()} spec={spec} />
    case 'table':
      // The text goes in untrimmed, since the overlay trims its lines and cells itself.
      return <ReaderTableCard table={found.table} translation={blockText} spec={spec} height={blockHeight} />
    case 'sourceLayout':
      // The format is passed again because the check above rules out null only for the local
      // constant, not for the block's own field.
      return (
        <div class={styles.scroller} style={{ height }}>
          <ReaderSourceBlockView block={{ ...block, format }} spec={spec} />
        </div>
      )
  }
}
