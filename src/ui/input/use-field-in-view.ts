import { useEffect, useRef } from 'preact/hooks'

/** For a panel that shrinks when the keyboard comes: the field that is written in stays in sight. */
export function useFieldInView<E extends HTMLElement>() {
  const panel = useRef<E>(null)
  useEffect(() => {
    const element = panel.current!
    const resized = new ResizeObserver(() => {
      const field = document.activeElement
      if (field instanceof HTMLElement && element.contains(field)) field.scrollIntoView({ block: 'nearest' })
    })
    resized.observe(element)
    return () => resized.disconnect()
  }, [])
  return panel
}
