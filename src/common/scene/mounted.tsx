import { useLayoutEffect, useRef } from 'preact/hooks'

interface MountedProps {
  /** Made before, such as a film that has been loaded. */
  readonly element: HTMLElement
  readonly class?: string
  readonly style?: Readonly<Record<string, string>>
}

/**
 * Shows an element that outlives this place. When it is taken over from another place on the page it moves in one step,
 * so that a film plays on.
 */
export function Mounted({ element, ...look }: MountedProps) {
  const host = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    host.current!.append(element)
  }, [element])
  return <div ref={host} aria-hidden="true" {...look} />
}
