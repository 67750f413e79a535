import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import type { ReaderSelectionMenuActions } from './menu-actions'
import type { ReaderSelection } from './reader-selection'
import styles from './selection-scope.module.css'
import type { ReaderTextSelection } from './text-selection'

interface ReaderSelectionScopeProps {
  readonly selection: ReaderSelection
  /** What can be done with selected words beside copying them. */
  readonly actionsOf?: (selection: ReaderTextSelection) => ReaderSelectionMenuActions
  readonly children: ComponentChildren
}

type Tools = typeof import('./selection-tools')
let known: Tools | null = null

/** Fetches what selecting needs: nobody selects words before they can be read, so they come first. */
export async function bringSelectionTools(): Promise<Tools> {
  known = await import('./selection-tools')
  return known
}

/** Lets the words on the pages within it be selected: with a mouse as everywhere, with a finger by a long press. */
export function ReaderSelectionScope({ selection, actionsOf, children }: ReaderSelectionScopeProps) {
  const root = useRef<HTMLDivElement>(null)
  const [tools, setTools] = useState(known)
  const selected = selection.selected.value

  useLayoutEffect(() => {
    // Without a network the words can at least be read.
    if (!tools) void bringSelectionTools().then(setTools, () => {})
    return tools?.letSelect(root.current!, selection)
  }, [selection, tools])

  return (
    <div ref={root} class={styles.scope}>
      {children}
      {tools && selected && <tools.SelectionOverlay selection={selection} selected={selected} actionsOf={actionsOf} />}
    </div>
  )
}
