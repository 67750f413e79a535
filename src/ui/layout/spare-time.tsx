import type { ComponentChildren } from 'preact'
import { useEffect, useRef, useState } from 'preact/hooks'
import { inSpareFrame } from '../../platform/spare-frames'

/** False until a frame is spare: for parts of a component that nobody looks at yet, and that take long to draw. */
export function useSpareTime(): boolean {
  const [hasTime, setHasTime] = useState(false)
  useEffect(() => inSpareFrame(() => setHasTime(true)), [])
  return hasTime
}

interface LaterProps {
  readonly isSeen: boolean
  readonly children: ComponentChildren
}

/** A part that takes long to draw, in a frame of its own unless somebody looks at it already. */
export function Later({ isSeen, children }: LaterProps) {
  const hasTime = useSpareTime()
  const wasSeen = useRef(false)
  wasSeen.current ||= isSeen
  return hasTime || wasSeen.current ? children : null
}
