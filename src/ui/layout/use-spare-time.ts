import { useEffect, useState } from 'preact/hooks'
import { inSpareFrame } from '../../platform/spare-frames'

/** False until a frame is spare: for parts of a component that nobody looks at yet, and that take long to draw. */
export function useSpareTime(): boolean {
  const [hasTime, setHasTime] = useState(false)
  useEffect(() => inSpareFrame(() => setHasTime(true)), [])
  return hasTime
}
