/*
 * Draws one block the way its source edition arranged it. The view makes a ReaderSourceSetting
 * from the block and the reader's metrics, then either keeps a blank block's height or gets an
 * arrangement to draw. Arrangement turns each kind into typeset paragraphs, media or lines that
 * may run sideways. The shared setting supplies the width, style and direction throughout, so a
 * change there reaches every kind at once.
 */
import { type ComponentChildren, Fragment } from 'preact'
import { useMemo } from 'preact/hooks'
import type { TextStyle } from '../../look/text-style'
import { browserTextLayout } from '../layout/browser-text-layout'
import { TextAudience } from '../layout/text-audience'
import { measureTexts } from '../layout/text-layout'
import type { TextPiece } from '../layout/text-paragraph'
import { TypesetText } from '../layout/typeset-text'
import { makeSelectable } from '../selection/selectable-text'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import { FloatingMedia, InlineMedia } from './media-in-text'
import { MediaStack } from './media-tree'
import { type ReaderSourceArrangement, readerSourceArrangement } from './source-arrangement'
import styles from './source-block.module.css'
import {
  isReaderBlankBlock,
  readerRuleBand,
  readerSourceBlockHeight,
  readerSourceBlockSpace,
  readerSourceColumnWidth,
} from './source-block-height'
import { type ReaderSourceBlock, ReaderSourceSetting } from './source-setting'
import { VerticalText } from './vertical-text'

interface ReaderSourceBlockViewProps {
  readonly block: ReaderSourceBlock
  readonly spec: ReaderTextLayoutSpec
}

/** A block that keeps the arrangement of its source edition. */
export function ReaderSourceBlockView({ block, spec }: ReaderSourceBlockViewProps) {
  // The memo compares block and spec by identity, so an equal but newly made object measures and
  // arranges again.
  const { setting, arrangement, blankHeight } = useMemo(() => {
    const surroundings = { ...spec, baseStyle: spec.style }
    const setting = new ReaderSourceSetting(block, surroundings, browserTextLayout)
    // One of blankHeight and arrangement is set and the other stays undefined; the early return
    // below tells the two cases apart by that.
    return isReaderBlankBlock(setting)
      ? { setting, blankHeight: readerSourceBlockHeight(block, surroundings, browserTextLayout) }
      : { setting, arrangement: readerSourceArrangement(setting) }
  }, [block, spec])
  if (!arrangement) return <div style={{ height: `${blankHeight}px` }} />
  const { before, after } = readerSourceBlockSpace(setting)
  // The provider stands around every arrangement, so the components below needn't pass blockText
  // along for selection.
  return (
    <div dir={setting.direction} style={{ paddingBlock: `${before}px ${after}px` }}>
      <TextAudience.Provider
        value={(laidOut) => makeSelectable({ laidOut, content: laidOut.content, blockText: block.blockText })}
      >
        <Arrangement setting={setting} arrangement={arrangement} />
      </TextAudience.Provider>
    </div>
  )
}

interface ArrangementProps {
  readonly setting: ReaderSourceSetting
  readonly arrangement: ReaderSourceArrangement
}

function Arrangement({ setting, arrangement }: ArrangementProps) {
  const { width, style } = setting
  // Without a width of their own, pieces get the whole width of the block; flow, literal and
  // column texts bring another.
  const lines = (pieces: readonly TextPiece[], room = width, own: TextStyle = style) => (
    <TypesetText paragraph={setting.paragraph(pieces, room, own)} />
  )
  switch (arrangement.kind) {
    case 'text':
      return lines(arrangement.pieces)
    case 'flow':
      // The margin is on the start side, which is the right in right-to-left text. Inset and width
      // belong together: in a block 300 wide, readerSourceFlow gives a line with an inset of 24 a
      // width of 276, so it still ends at the block's edge.
      return arrangement.lines.map((line, index) => (
        <div key={index} style={{ marginInlineStart: `${line.inset}px` }}>
          {lines(line.pieces, line.width)}
        </div>
      ))
    case 'literal':
      return <Sideways>{lines([{ text: arrangement.text }], arrangement.width)}</Sideways>
    case 'inlineMedia':
      return <InlineMedia setting={setting} pieces={arrangement.pieces} />
    case 'floatingMedia':
      return <FloatingMedia setting={setting} media={arrangement.media} />
    case 'media':
      return <MediaStack setting={setting} nodes={arrangement.placements} width={width} />
    case 'rule':
      // A rule without a label is a bare line in a band of fixed height; with one, the centred
      // label stands in its place.
      if (arrangement.label === '') return <hr class={styles.rule} style={{ height: `${readerRuleBand}px` }} />
      return <TypesetText paragraph={{ ...setting.paragraph([{ text: arrangement.label }], width), align: 'center' }} />
    case 'originalPage': {
      // Only the colour changes, so the label keeps the metrics of the block's style.
      const quiet = { ...style, color: 'var(--reader-text-secondary)' }
      const paragraph = setting.paragraph([{ text: arrangement.label }], width, quiet)
      // The setting puts the block's own alignment into each paragraph, so another one has to be
      // spread over it afterwards.
      return <TypesetText paragraph={{ ...paragraph, align: 'end' }} />
    }
    case 'vertical':
      return <VerticalText setting={setting} columns={arrangement.columns} />
    case 'columns':
      // Each text is a paragraph of its own, and all of them get the same column width.
      return (
        <Sideways>
          {arrangement.texts.map((text, index) => (
            <Fragment key={index}>{lines([{ text }], readerSourceColumnWidth(setting))}</Fragment>
          ))}
        </Sideways>
      )
    case 'fraction':
      return <Fraction setting={setting} over={arrangement.over} under={arrangement.under} />
  }
}

/** Lines that may be wider than the page. */
const Sideways = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={styles.sideways}>{children}</div>
)

interface FractionProps {
  readonly setting: ReaderSourceSetting
  readonly over: string
  readonly under: string
}

/** One term above another, and between them a line as long as the longer of the two. */
function Fraction({ setting, over, under }: FractionProps) {
  const terms = [over, under].map((text) => setting.paragraph([{ text }], setting.width))
  // The terms are new arrays at each render and so can't be dependencies; setting, over and under
  // are all they are made from. Terms 40 and 64 wide give a line of 64.
  const length = useMemo(
    () => measureTexts(setting.layout, terms, (texts) => Math.max(...texts.map(({ width }) => width))),
    [setting, over, under],
  )
  // Two strings went in, so both terms are there.
  const [first, second] = terms
  return (
    <>
      <TypesetText paragraph={{ ...first!, align: 'center' }} />
      <hr class={styles.rule} style={{ width: `${length}px`, height: `${readerRuleBand}px` }} />
      <TypesetText paragraph={{ ...second!, align: 'center' }} />
    </>
  )
}
