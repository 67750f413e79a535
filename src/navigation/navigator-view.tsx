import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { DrawGuard } from './draw-guard'
import type { Navigator } from './navigator'
import styles from './navigator-view.module.css'
import { PageLayer, type StandIns } from './page-layer'
import { dropSecondTaps } from './second-taps'
import type { StackEntry } from './stack-entry'

export interface NavigatorViewProps extends StandIns {
  readonly navigator: Navigator
}

/** Draws the stack: pages below the top stay alive, hidden and out of reach of keyboard and screen reader. */
export function NavigatorView({ navigator, ...standIns }: NavigatorViewProps) {
  const host = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    navigator.isShown = true
    const stopListening = dropSecondTaps(host.current!, () => navigator.top.peek())
    return () => {
      navigator.isShown = false
      stopListening()
    }
  }, [])

  return (
    <div ref={host} class={styles.host}>
      {navigator.mounted.value.map((entry) => (
        <FocusKeeper key={entry.id}>
          {entry.kind === 'page' ? (
            <PageLayer navigator={navigator} entry={entry} {...standIns} />
          ) : (
            // The outer layer also takes the taps that come while a sheet slides away, and that were meant for it.
            <div class={styles.layer}>
              <div class={styles.layer} inert={!navigator.isOnTop(entry)}>
                <DrawGuard onFailed={() => navigator.remove(entry)}>
                  <Drawn entry={entry} />
                </DrawGuard>
              </div>
            </div>
          )}
        </FocusKeeper>
      ))}
    </div>
  )
}

const Drawn = ({ entry }: { readonly entry: StackEntry }) => <>{entry.content.value?.()}</>

/** Gives the keyboard's focus back to what had it before the entry was opened, unless it went elsewhere meanwhile. */
function FocusKeeper({ children }: { children: ComponentChildren }) {
  // Read before the entry's own elements exist, since one of them may take the focus as it appears.
  const focusBefore = useRef(document.activeElement)
  const wasMarked = useRef(focusBefore.current?.matches(':focus-visible'))
  useLayoutEffect(() => {
    const giveBack = () => {
      const element = focusBefore.current
      const isFree = document.activeElement === null || document.activeElement === document.body
      if (isFree && element instanceof HTMLElement)
        element.focus({ preventScroll: true, focusVisible: wasMarked.current })
    }
    // What lies below can be reached again only once the whole view is drawn anew.
    return () => requestAnimationFrame(giveBack)
  }, [])
  return <>{children}</>
}
