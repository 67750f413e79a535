import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'

/** Tells each block where it lies in the group. */
function arrange(group: HTMLElement) {
  const { left, width } = group.getBoundingClientRect()
  const blocks = [...group.querySelectorAll<HTMLElement>('[data-skeleton]')]
  const places = blocks.map((block) => left - block.getBoundingClientRect().left)
  for (const [index, block] of blocks.entries()) block.style.setProperty('--group-left', `${places[index]}px`)
  group.style.setProperty('--group-width', `${width}px`)
}

interface VarnelSkeletonGroupProps {
  readonly children: ComponentChildren
  /** For who can't see that something is on its way. */
  readonly semanticLabel?: string
}

/** The blocks inside shimmer together: one band of light crosses them all. */
export function VarnelSkeletonGroup({ children, semanticLabel }: VarnelSkeletonGroupProps) {
  const group = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const laidOut = new ResizeObserver(([entry]) => arrange(entry!.target as HTMLElement))
    laidOut.observe(group.current!)
    return () => laidOut.disconnect()
  }, [])
  return (
    <div ref={group} {...(semanticLabel ? { role: 'img', 'aria-label': semanticLabel } : { 'aria-hidden': true })}>
      {children}
    </div>
  )
}
