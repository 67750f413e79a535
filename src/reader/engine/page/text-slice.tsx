/*
 * Shows one slice of a paragraph, joining what Preact renders with text that `ReaderShownText`
 * builds directly in the DOM. A render builds that text again only when something that shapes it
 * has changed; layout effects then put its host into an empty div and ask for its marks to be
 * painted. Footnote badges and the comment bubble are components that portals place into boxes
 * within the text. `Frame` draws what stands beside the lines, using the inset that also moves the
 * lines in.
 */
import { createPortal } from 'preact'
import { useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { readerHighlightParagraphTint } from '../../look/highlight-color'
import { browserTextLayout } from '../layout/browser-text-layout'
import type { TextParagraph } from '../layout/text-paragraph'
import { TypesetText } from '../layout/typeset-text'
import { readerTextInset } from '../pagination/text-setting'
import { readerSourceLineHeight, readerSourceListMarker } from '../typography/paragraph-space'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import { ReaderTextSlice } from '../values/text-page'
import { ReaderParagraphCommentBubble } from './comment-bubble'
import { ReaderFootnoteBadge } from './footnote-badge'
import { paintMarks, ReaderShownText } from './shown-text'
import type { ReaderSliceMark } from './slice-marks'
import { readerSliceParagraph } from './slice-paragraph'
import type { TappableKinds } from './tapped-mark'
import styles from './text-slice.module.css'

export interface ReaderTextSliceViewProps {
  readonly slice: ReaderTextSlice
  readonly spec: ReaderTextLayoutSpec
  readonly marks: readonly ReaderSliceMark[]
  readonly tappableKinds: TappableKinds
  /** Colour of a highlight that covers the paragraph as a whole. */
  readonly tint: { readonly colorKey: string | null } | null
  /**
   * Matched by index to boxes in the text, so their order must be that in which the boxes were
   * set.
   */
  readonly footnotes: readonly ReaderFootnote[]
  readonly commentBadge: ReaderParagraphCommentBadge | null
  readonly commentCount: number
  readonly isLastPiece: boolean
  readonly onFootnote: (footnote: ReaderFootnote, anchor: DOMRect) => void
  readonly onParagraphComments?: (badge: ReaderParagraphCommentBadge) => void
}

/** Lines of a paragraph in the frame that its kind of block has. */
export function ReaderTextSliceView(props: ReaderTextSliceViewProps) {
  const { slice, spec, marks, tint, footnotes, commentBadge, commentCount, isLastPiece } = props
  const { format } = slice
  const place = useRef<HTMLDivElement>(null)
  const inset = useMemo(() => readerTextInset(format, spec, browserTextLayout), [format, spec])

  // Only these marks are part of the text itself; the others are painted over it.
  const inText = marks.filter(({ kind }) => kind === 'footnote' || kind === 'mention')
  // Stands in for `inText`, `footnotes` and `commentCount` in the dependencies below. `inText` is
  // a new array on each render, and comparing it by identity would build the text anew every time.
  // A changed highlight isn't in this string, so it leads to painting alone.
  const content = JSON.stringify([inText.map(({ start, end, kind }) => [start, end, kind]), footnotes, commentCount])
  const shown = useMemo(
    () => new ReaderShownText(slice, readerSliceParagraph(slice, spec, inText, { footnotes, commentCount })),
    [slice, spec, content],
  )
  // Preact renders no children into this div and so leaves the host alone. The host has to be in
  // the page before the queued painting runs, since that passes over texts that aren't connected.
  useLayoutEffect(() => place.current!.replaceChildren(shown.host), [shown])
  // Runs after every render, without dependencies. This also renews the marks that a tap reads,
  // and costs little when they look as before, because `prepare` then returns null and the DOM
  // stays untouched.
  useLayoutEffect(() => paintMarks(shown, marks, props.tappableKinds))

  const hasBubble = commentBadge !== null && commentCount > 0
  // The boxes for badges and bubble are the last ones in the text, the bubble's at the very end.
  // With two footnotes and a bubble the last three are taken: the first two get badges, the third
  // the bubble. With neither, the slice returns all boxes, but none of them is used.
  const boxes = shown.text.boxElements.slice(-footnotes.length - (hasBubble ? 1 : 0))
  const line = readerSourceLineHeight(spec.style, spec.textScale)
  // Spaces are counted in lines: 0.5 at a line height of 30 gives 15px. The space above goes only
  // to the slice that starts at 0 and the space below only to the one that ends the paragraph, so
  // a break within it adds no gap.
  const { spaceBefore, spaceAfter, level = 0 } = format?.sourceLayout ?? {}
  const endsHere = isLastPiece && ReaderTextSlice.endsParagraph(slice)
  return (
    <div
      class={styles.paragraph}
      dir={shown.paragraph.direction}
      style={{
        '--above': slice.start === 0 && spaceBefore ? `${line * spaceBefore}px` : undefined,
        '--below': endsHere && spaceAfter ? `${line * spaceAfter}px` : undefined,
      }}
      {...(format?.isSubhead && { role: 'heading', 'aria-level': Math.max(level, 2) })}
    >
      <Frame slice={slice} paragraph={shown.paragraph} inset={inset} endsHere={endsHere} />
      <div
        ref={place}
        class={styles.lines}
        style={{
          marginInlineStart: `${format?.blockKind === 'frame' ? inset / 2 : inset}px`,
          '--tint': tint ? readerHighlightParagraphTint(tint.colorKey) : undefined,
        }}
      />
      {footnotes.map((footnote, index) =>
        createPortal(<ReaderFootnoteBadge footnote={footnote} spec={spec} onTap={props.onFootnote} />, boxes[index]!),
      )}
      {hasBubble &&
        createPortal(
          <ReaderParagraphCommentBubble badge={commentBadge} count={commentCount} onTap={props.onParagraphComments} />,
          boxes.at(-1)!,
        )}
    </div>
  )
}

interface FrameProps {
  readonly slice: ReaderTextSlice
  readonly paragraph: TextParagraph
  readonly inset: number
  readonly endsHere: boolean
}

/** What stands in the room beside the lines: the bars of a quotation, the box of a notice, the number of a list item. */
function Frame({ slice, paragraph, inset, endsHere }: FrameProps) {
  const { format, isContinuation } = slice
  if (format?.isQuoteOrDocument) {
    // At least 1, so that a quotation without a level still gets a bar and the division below
    // never meets a zero.
    const depth = Math.max(1, format?.sourceLayout?.level ?? 0)
    // Bars share the inset but stand at most 16px apart. An inset of 30 at level 2 puts them at 0
    // and 15px; an inset of 60 at level 3 puts them at 0, 16 and 32px.
    const spacing = Math.min(16, inset / depth)
    return Array.from({ length: depth }, (_, index) => (
      <span key={index} class={styles.bar} style={{ insetInlineStart: `${spacing * index}px` }} />
    ))
  }
  // A box that runs over several slices opens on the first and closes where the paragraph ends;
  // the slices between have neither edge marked.
  if (format?.blockKind === 'frame') {
    return <span class={styles.box} data-opens={!isContinuation} data-closes={endsHere} />
  }
  // Only the first slice of a list item carries its number. The number is typeset with the
  // settings of the paragraph itself, in a width 8px short of the inset, which keeps it apart from
  // the words.
  const marker = isContinuation ? null : readerSourceListMarker(format)
  return (
    marker !== null && (
      <div class={styles.marker} style={{ width: `${inset - 8}px` }}>
        <TypesetText paragraph={{ ...paragraph, pieces: [{ text: marker }], align: 'start', width: null }} />
      </div>
    )
  )
}
