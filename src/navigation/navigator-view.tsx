import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { Navigator } from './navigator'
import styles from './navigator-view.module.css'
import { PageLayer } from './page-layer'

export interface NavigatorViewProps {
  readonly navigator: Navigator
  readonly failed: (retry: () => void) => ComponentChildren
}

/** Draws the stack: pages below the top stay alive, hidden and out of reach of keyboard and screen reader. */
export function NavigatorView({ navigator, failed }: NavigatorViewProps) {
  useLayoutEffect(() => {
    navigator.isShown = true
    return () => {
      navigator.isShown = false
    }
  }, [])

  return (
    <div class={styles.host}>
      {navigator.mounted.value.map((entry) => (
        <FocusKeeper key={entry.id}>
          {entry.kind === 'page' ? (
            <PageLayer navigator={navigator} entry={entry} failed={failed} />
          ) : (
            // The outer layer also takes the taps that come while a sheet slides away, and that were meant for it.
            <div class={styles.layer}>
              <div class={styles.layer} inert={!navigator.isOnTop(entry)}>
                {entry.content.value?.()}
              </div>
            </div>
          )}
        </FocusKeeper>
      ))}
    </div>
  )
}

/** Gives the keyboard's focus back to what had it before the entry was opened, unless it went elsewhere meanwhile. */
function FocusKeeper({ children }: { children: ComponentChildren }) {
  // Read before the entry's own elements exist, since one of them may take the focus as it appears.
  const focusBefore = useRef(document.activeElement)
  useLayoutEffect(() => {
    const giveBack = () => {
      const element = focusBefore.current
      const isFree = document.activeElement === null || document.activeElement === document.body
      if (isFree && element instanceof HTMLElement) element.focus({ preventScroll: true })
    }
    // What lies below can be reached again only once the whole view is drawn anew.
    return () => requestAnimationFrame(giveBack)
  }, [])
  return <>{children}</>
}
