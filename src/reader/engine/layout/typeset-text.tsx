import { useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { buildParagraph } from './paragraph-markup'
import type { TextParagraph } from './text-paragraph'

/** Shows a paragraph by the very elements that its lines were measured with. */
export function TypesetText({ paragraph }: { readonly paragraph: TextParagraph }) {
  const host = useRef<HTMLDivElement>(null)
  const content = JSON.stringify(paragraph)
  const element = useMemo(() => elementOf(paragraph), [content])
  useLayoutEffect(() => host.current!.replaceChildren(element), [element])
  return <div ref={host} />
}

function elementOf(paragraph: TextParagraph): HTMLElement {
  const { element } = buildParagraph(paragraph)
  if (paragraph.maxLines !== undefined) {
    element.style.cssText += 'display:-webkit-box;-webkit-box-orient:vertical;overflow:hidden'
    element.style.webkitLineClamp = String(paragraph.maxLines)
  }
  return element
}
