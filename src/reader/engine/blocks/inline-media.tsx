import { createPortal } from 'preact'
import { useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { ReaderIllustrationBlock } from '../illustrations/illustration-block'
import { BrowserText } from '../layout/browser-text'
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
  useLayoutEffect(() => place.current!.replaceChildren(text.element), [text])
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
