import { useLayoutEffect, useState } from 'preact/hooks'
import { reducedMotion } from '../../platform/motion-preference'

/**
 * False at first and true a moment later: so what takes long to draw comes in two steps, between which the page can answer
 * and move. The first step hides in the motion of what opens; without motion, all comes at once.
 */
export function useSoon(): boolean {
  const [isSoon, setIsSoon] = useState(reducedMotion.peek())
  useLayoutEffect(() => {
    const timer = setTimeout(() => setIsSoon(true))
    return () => clearTimeout(timer)
  }, [])
  return isSoon
}
