import type { ComponentChildren } from 'preact'
import { useEffect, useRef, useState } from 'preact/hooks'
import { inSpareFrame } from '../../platform/spare-frames'

interface LaterProps {
  readonly isSeen: boolean
  readonly children: ComponentChildren
}

/** A part that takes long to draw: comes in a frame of its own, unless somebody looks at its place already. */
export function Later({ isSeen, children }: LaterProps) {
  const [hasTime, setHasTime] = useState(false)
  const wasSeen = useRef(false)
  wasSeen.current ||= isSeen
  useEffect(() => (wasSeen.current ? undefined : inSpareFrame(() => setHasTime(true))), [])
  return hasTime || wasSeen.current ? children : null
}
