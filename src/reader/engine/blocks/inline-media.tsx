/*
 * Sets text with pictures inside its lines. The text is built as an element of its own and put
 * into an empty div, and the pictures are then rendered through portals into the boxes that the
 * text holds for them.
 */
import { createPortal } from 'preact'
import { useContext, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { ReaderIllustrationBlock } from '../illustrations/illustration-block'
import { BrowserText } from '../layout/browser-text'
import { TextAudience } from '../layout/text-audience'
import type { TextPiece } from '../layout/text-paragraph'
import type { ReaderSourceSetting } from '../pagination/blocks/source-setting'

interface InlineMediaProps {
  readonly setting: ReaderSourceSetting
  readonly pieces: readonly TextPiece[]
}

/** Text with pictures in its lines, as high as its letters. */
export function InlineMedia({ setting, pieces }: InlineMediaProps) {
  const place = useRef<HTMLDivElement>(null)
  const text = useMemo(() => new BrowserText(setting.paragraph(pieces, setting.width)), [pieces])
  const tell = useContext(TextAudience)
  // Runs after the div exists and before the browser paints, so the empty place doesn't show.
  useLayoutEffect(() => {
    place.current!.replaceChildren(text.element)
    tell?.(text)
  }, [text])
  // Boxes are found by index, so this order has to match that of the boxes in `pieces`.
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
