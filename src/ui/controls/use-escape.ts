import { useLayoutEffect } from 'preact/hooks'

/** For what lies over a page: Escape closes it, and not what lies below. `isInReach` tells when something covers it. */
export function useEscape(close: () => void, isInReach: () => boolean = () => true) {
  useLayoutEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || !isInReach()) return
      event.preventDefault()
      close()
    }
    document.addEventListener('keydown', onKeyDown)
    return () => document.removeEventListener('keydown', onKeyDown)
  }, [])
}
