/*
 * Draws a table as a card, with a button to switch between translation and original where there is
 * a translation. ReaderTableCard holds that choice and hands the chosen table to Caption and Grid.
 * Grid has layOutReaderTable measure the cells and then gives each one its rectangle. The insets
 * used in drawing have to equal those used in measuring, or the text would break differently from
 * the heights kept for it.
 */
import { useMemo, useState } from 'preact/hooks'
import type { ReaderTablePayload } from '../../../api/reader/chapter/paragraph-format'
import { VarnelReaderTypographyText } from '../../../text/groups/reader/typography-text'
import { useText } from '../../../text/use-text'
import { serifTextStyle } from '../../look/design-text-style'
import { browserTextLayout } from '../layout/browser-text-layout'
import { TypesetText } from '../layout/typeset-text'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import { readerBlockSpace } from './block-height'
import { readerTableHasTranslatedBody } from './block-kind'
import styles from './table-card.module.css'
import {
  layOutReaderTable,
  type ReaderPlacedCell,
  readerTableCellBounds,
  readerTableCellInset,
  readerTableCellStyle,
} from './table-layout'
import { overlayTranslatedTable } from './translated-table'
import blockStyles from './typography-block.module.css'

interface ReaderTableCardProps {
  readonly table: ReaderTablePayload
  /** The table's text in the chapter's language, if it is another than the table's own. */
  readonly translation: string
  readonly spec: ReaderTextLayoutSpec
  /** None where the card may be as tall as its table. */
  readonly height: number | null
}

const { cardSides, cardEnds, gap, toggle } = readerBlockSpace

export function ReaderTableCard({ table, translation, spec, height }: ReaderTableCardProps) {
  const text = useText(VarnelReaderTypographyText)
  // The translation shows first, and the button turns this over.
  const [showsOriginal, showOriginal] = useState(false)
  const hasTranslation = readerTableHasTranslatedBody(table, translation)
  // hasTranslation follows from table and translation, so those two cover it as dependencies.
  // Keeping the same object between renders also spares Grid a new layout. Where the translation
  // doesn't match the cells, the overlay has no caption, and the caption line goes away with it.
  const shown = useMemo(
    () => (hasTranslation && !showsOriginal ? overlayTranslatedTable(table, translation) : table),
    [table, translation, showsOriginal],
  )
  return (
    <div
      class={blockStyles.card}
      style={{
        height: height === null ? undefined : `${height}px`,
        padding: `${cardEnds}px ${cardSides - 1}px`,
        gap: `${gap}px`,
      }}
    >
      {hasTranslation && (
        <button
          type="button"
          class={styles.toggle}
          style={{ height: `${toggle}px` }}
          onClick={() => showOriginal(!showsOriginal)}
          data-key="reader-table-toggle"
        >
          <span>{showsOriginal ? text.viewTranslatedTable : text.viewOriginalTable}</span>
        </button>
      )}
      {shown.caption !== null && <Caption caption={shown.caption} spec={spec} />}
      <Grid table={shown} spec={spec} />
    </div>
  )
}

/**
 * The caption takes one line at most, however long it is, so its length can't push the grid down.
 */
function Caption({ caption, spec }: { readonly caption: string; readonly spec: ReaderTextLayoutSpec }) {
  const { width, textScale, textDirection: direction } = spec
  const style = { ...serifTextStyle('text5', 400, spec.style.locale), color: 'var(--reader-text-secondary)' }
  const pieces = [{ text: caption }]
  // The card's sides come off twice, and a very narrow page still leaves a width of 1.
  const room = Math.max(1, width - 2 * cardSides)
  return (
    <div class={styles.caption}>
      <TypesetText paragraph={{ pieces, style, direction, align: 'start', width: room, textScale, maxLines: 1 }} />
    </div>
  )
}

function Grid({ table, spec }: { readonly table: ReaderTablePayload; readonly spec: ReaderTextLayoutSpec }) {
  // Columns share the room until they would be narrower than 84 at the usual text size. In a room
  // of 300, two columns get 150 each, but five get 84 each and make a grid 420 wide, more than the
  // room.
  const layout = useMemo(() => {
    const width = Math.max(1, spec.width - 2 * cardSides)
    return layOutReaderTable(table, { ...spec, locale: spec.style.locale }, width, browserTextLayout)
  }, [table, spec])
  // There is one offset more than there are rows, so dropping the first leaves one entry a row. A
  // row whose places are all taken by cells from above still gets an empty tr, which keeps the row
  // numbers in step.
  const rows = layout.offsets.slice(1).map((_, row) => layout.cells.filter((placed) => placed.row === row))
  return (
    <div class={styles.scroller}>
      <table class={styles.grid} style={{ width: `${layout.totalWidth}px`, height: `${layout.offsets.at(-1)}px` }}>
        <tbody>
          {rows.map((cells, row) => (
            <tr key={row}>
              {cells.map((placed) => (
                <Cell key={placed.column} placed={placed} bounds={readerTableCellBounds(layout, placed)} spec={spec} />
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}

interface CellProps {
  readonly placed: ReaderPlacedCell
  readonly bounds: ReturnType<typeof readerTableCellBounds>
  readonly spec: ReaderTextLayoutSpec
}

/**
 * The spans come from the placed cell, not from what the source cell claims: a rowspan of 5 with
 * two rows left was cut to 2, and a cell beyond the widest grid takes one place. The padding is
 * the inset that the layout took off the cell's width before measuring. Alignment and colour are
 * added only here; the layout measures every cell from the start.
 */
function Cell({ placed, bounds: { left, top, width, height }, spec }: CellProps) {
  const { text, align } = placed.cell
  // True in the header rows, and also for a body cell that is marked as a header itself.
  const Element = placed.isHeader ? 'th' : 'td'
  return (
    <Element
      style={{
        left: `${left}px`,
        top: `${top}px`,
        width: `${width}px`,
        height: `${height}px`,
        padding: `${readerTableCellInset}px`,
      }}
      colSpan={placed.columns}
      rowSpan={placed.rows}
    >
      <TypesetText
        paragraph={{
          pieces: [{ text }],
          style: { ...readerTableCellStyle(placed, spec.style.locale), color: 'var(--reader-text-primary)' },
          direction: spec.textDirection,
          align: align === 'center' || align === 'end' ? align : 'start',
          width: Math.max(1, width - 2 * readerTableCellInset),
          textScale: spec.textScale,
        }}
      />
    </Element>
  )
}
