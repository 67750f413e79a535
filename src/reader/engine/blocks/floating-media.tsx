/*
 * Draws a picture or a large first letter next to its text, and what is left of the text below in
 * full width. The sizes and the split arrive ready in `media`; the setting turns the pieces into
 * paragraphs.
 */
import { ReaderIllustrationBlock } from '../illustrations/illustration-block'
import { TypesetText } from '../layout/typeset-text'
import { type ReaderFloatingMedia, readerFloatingGap } from '../pagination/blocks/floating-media'
import type { ReaderSourceSetting } from '../pagination/blocks/source-setting'

interface FloatingMediaProps {
  readonly setting: ReaderSourceSetting
  readonly media: ReaderFloatingMedia
}

/** A picture or a large first letter with the text running past it. */
export function FloatingMedia({ setting, media }: FloatingMediaProps) {
  // `beside` was cut at the end of a line laid out in `besideWidth`. Set in another width it would
  // break differently, and the text could stop in the middle of a line before it goes on below.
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
