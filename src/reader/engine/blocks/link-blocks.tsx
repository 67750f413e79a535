/*
 * Draws the two kinds of link block: a card for something outside the book and a pill for another
 * place in the work. Both take the link, the paragraph's text and the text metrics, and use the
 * insets that the height of such blocks is reckoned with. A tap on the card opens the address
 * through the platform, while a tap on the pill is handed to the caller.
 */
import type { ReaderLinkPayload } from '../../../api/reader/chapter/paragraph-format'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { VarnelReaderTypographyText } from '../../../text/groups/reader/typography-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { serifTextStyle } from '../../look/design-text-style'
import { TypesetText } from '../layout/typeset-text'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import { readerBlockSpace } from './block-height'
import { readerInternalJumpShowsBody } from './block-kind'
import { openReaderExternalUrl } from './external-url'
import styles from './typography-block.module.css'

interface LinkBlockProps {
  /**
   * An empty label is made up for: the card shows the body in its place, the pill a general word.
   */
  readonly link: ReaderLinkPayload
  /** The paragraph's own text. */
  readonly body: string
  readonly spec: ReaderTextLayoutSpec
}

/**
 * Taken from the table that `measureReaderTypographyBlockHeight` uses, since other numbers here
 * would make the drawn block differ from the height kept for it.
 */
const { cardSides, cardEnds, gap, pillEnds, abovePill } = readerBlockSpace

const Chevron = () => <VarnelIcon name="chevronRight" size={16} color="var(--reader-accent)" />

/** Something outside the book: a recording, a film, a page of the web. */
export function ExternalMediaCard({ link, body, spec }: LinkBlockProps) {
  const text = useText(VarnelReaderTypographyText)
  // The side padding is 16 - 1 = 15, which together with a border of 1 gives the inset of 16 that
  // the width of the label allows for on each side.
  const { style, width, textScale, textDirection: direction } = spec
  return (
    <div class={styles.card} style={{ padding: `${cardEnds}px ${cardSides - 1}px`, gap: `${gap}px` }}>
      <TypesetText
        paragraph={{
          pieces: [{ text: link.label.trim() || body }],
          style: { ...serifTextStyle('text5', 400, style.locale), color: 'var(--reader-text-primary)' },
          direction,
          align: 'start',
          width: Math.max(1, width - 2 * cardSides),
          textScale,
          maxLines: 2,
        }}
      />
      <VarnelPressable class={styles.action} onTap={() => void openReaderExternalUrl(link.url)} roomy>
        <span>{text.openExternalMedia}</span>
        <Chevron />
      </VarnelPressable>
    </div>
  )
}

interface InternalJumpProps extends LinkBlockProps {
  /**
   * Left out, the pill is still drawn but gets no tap handler.
   */
  readonly onJump?: (link: ReaderLinkPayload) => void
}

/** The way to another place of the work. */
export function InternalJump({ link, body, spec, onJump }: InternalJumpProps) {
  const text = useText(VarnelReaderPageText)
  // The body is set in the full `width` and in the style of the spec, without the insets of a
  // card, just as its height is measured.
  const { style, width, textScale, textDirection: direction } = spec
  return (
    <>
      {readerInternalJumpShowsBody(body, link) && (
        <div class={styles.body} style={{ marginBlockEnd: `${abovePill}px` }}>
          <TypesetText paragraph={{ pieces: [{ text: body }], style, direction, align: 'start', width, textScale }} />
        </div>
      )}
      <VarnelPressable
        class={`${styles.action} ${styles.pill}`}
        style={{ padding: `${pillEnds}px ${cardSides - 1}px` }}
        onTap={onJump && (() => onJump(link))}
      >
        <span>{link.label || text.link}</span>
        <Chevron />
      </VarnelPressable>
    </>
  )
}
