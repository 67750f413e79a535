import { useContext, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { BrowserText } from './browser-text'
import { TextAudience } from './text-audience'
import type { TextParagraph } from './text-paragraph'

/** Shows a paragraph by the very elements that its lines were measured with. */
export function TypesetText({ paragraph }: { readonly paragraph: TextParagraph }) {
  const host = useRef<HTMLDivElement>(null)
  const tell = useContext(TextAudience)
  const content = JSON.stringify(paragraph)
  const text = useMemo(() => shownText(paragraph), [content])
  useLayoutEffect(() => {
    host.current!.replaceChildren(text.element)
    tell?.(text)
  }, [text])
  return <div ref={host} />
}

function shownText(paragraph: TextParagraph): BrowserText {
  const text = new BrowserText(paragraph)
  if (paragraph.maxLines !== undefined) {
    text.element.style.cssText += 'display:-webkit-box;-webkit-box-orient:vertical;overflow:hidden'
    text.element.style.webkitLineClamp = String(paragraph.maxLines)
  }
  return text
}
