import { useRef, useState } from 'preact/hooks'

/** Time to see the check mark move before the sheet goes. */
const farewell = 150

/** For a sheet that closes with a choice: what is chosen, and how one is chosen. Only the first tap counts. */
export function usePickOnce<T>(selected: T | null, onPick: (value: T) => void) {
  const [chosen, choose] = useState(selected)
  const isClosing = useRef(false)
  const pick = (value: T) => {
    if (isClosing.current) return
    isClosing.current = true
    choose(() => value)
    setTimeout(() => onPick(value), farewell)
  }
  return { chosen, pick }
}
