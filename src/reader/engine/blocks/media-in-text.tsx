/*
 * Draws the two ways in which pictures and text share a block: text running past a picture or a
 * large first letter, and pictures standing in the lines like words. The first lays out a split
 * that was worked out beforehand. The second builds its text as an element outside the component
 * tree, attaches it in a layout effect and fills its boxes with pictures through portals.
 */
import { createPortal } from 'preact'
import { useContext, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { ReaderIllustrationBlock } from '../illustrations/illustration-block'
import { BrowserText } from '../layout/browser-text'
import { TextAudience } from '../layout/text-audience'
import type { TextPiece } from '../layout/text-paragraph'
import { TypesetText } from '../layout/typeset-text'
import { type ReaderFloatingMedia, readerFloatingGap } from './floating-media'
import type { ReaderSourceSetting } from './source-setting'

interface FloatingMediaProps {
  readonly setting: ReaderSourceSetting
  readonly media: ReaderFloatingMedia
}

/** A picture or a large first letter with the text running past it. */
export function FloatingMedia({ setting, media }: FloatingMediaProps) {
  // When all of the text fits beside the box, `after` can still hold a piece with an empty string.
  // The check for text below keeps such a piece from being set as a paragraph.
  const { image, initial, width, height, isAtEnd, beside, besideWidth, after } = media
  return (
    <>
      <div
        style={{
          display: 'flex',
          flexDirection: isAtEnd ? 'row-reverse' : 'row',
          // A letter stands on the last of the lines beside it.
          alignItems: initial ? 'last baseline' : 'flex-start',
          gap: `${readerFloatingGap}px`,
        }}
      >
        <div style={{ flex: 'none', width: `${width}px`, height: `${height}px` }}>
          {image && <ReaderIllustrationBlock illustration={image} height={height} fit="contain" />}
          {initial && <TypesetText paragraph={{ ...setting.paragraph(initial, width), width: null }} />}
        </div>
        <TypesetText paragraph={setting.paragraph(beside, besideWidth)} />
      </div>
      {after.some((piece) => 'text' in piece && piece.text !== '') && (
        <TypesetText paragraph={setting.paragraph(after, setting.width)} />
      )}
    </>
  )
}

interface InlineMediaProps {
  readonly setting: ReaderSourceSetting
  readonly pieces: readonly TextPiece[]
}

/** Text with pictures in its lines, as high as its letters. */
export function InlineMedia({ setting, pieces }: InlineMediaProps) {
  const place = useRef<HTMLDivElement>(null)
  // A new `pieces` array builds a new text, even if its content is the same, and the effect below
  // then attaches it again.
  const text = useMemo(() => new BrowserText(setting.paragraph(pieces, setting.width)), [pieces])
  const tell = useContext(TextAudience)
  useLayoutEffect(() => {
    place.current!.replaceChildren(text.element)
    // Whoever listens through the context hears of each new text once its element is in place.
    tell?.(text)
  }, [text])
  // Runs without a picture are dropped, so that the second picture gets index 1 and goes to the
  // second box, however many words stand between.
  const images = setting.block.mediaRuns.flatMap(({ image }) => (image ? [image] : []))
  return (
    <>
      <div ref={place} />
      {images.map((image, index) =>
        createPortal(
          <ReaderIllustrationBlock illustration={image} height={setting.em} fit="contain" />,
          text.boxElements[index]!,
        ),
      )}
    </>
  )
}
