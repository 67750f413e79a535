import { useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { buildParagraph } from './paragraph-markup'
import type { TextParagraph } from './text-paragraph'

/** Shows a paragraph by the very elements that its lines were measured with. */
export function TypesetText({ paragraph }: { readonly paragraph: TextParagraph }) {
  const host = useRef<HTMLDivElement>(null)
  const content = JSON.stringify(paragraph)
  const { element } = useMemo(() => buildParagraph(paragraph), [content])
  useLayoutEffect(() => host.current!.replaceChildren(element), [element])
  return <div ref={host} />
}
