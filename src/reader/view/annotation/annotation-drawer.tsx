import type { ComponentChildren } from 'preact'
import { useEffect, useState } from 'preact/hooks'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { useText } from '../../../text/use-text'
import type { ReaderPanels } from '../../session/reader-panels'
import styles from './annotation-drawer.module.css'

interface ReaderAnnotationDrawerProps {
  readonly panels: ReaderPanels
  readonly children: ComponentChildren
}

/** As long as the drawer takes to leave. */
const leavingTime = 300

/** Brings the panel of notes in from the right, over the page and its bars. */
export function ReaderAnnotationDrawer({ panels, children }: ReaderAnnotationDrawerProps) {
  const { title } = useText(VarnelReaderAnnotationText)
  const isOpen = panels.panel.value === 'annotation'
  const [isHere, setIsHere] = useState(isOpen)
  useEffect(() => {
    if (isOpen) return setIsHere(true)
    const timer = setTimeout(() => setIsHere(false), leavingTime)
    return () => clearTimeout(timer)
  }, [isOpen])
  if (!isOpen && !isHere) return null
  return (
    <div class={styles.layer} data-open={isOpen} inert={!isOpen}>
      {/* For fingers: the keyboard closes the drawer with Escape. */}
      <button type="button" class={styles.scrim} tabIndex={-1} aria-hidden="true" onClick={panels.close} />
      <aside class={styles.drawer} aria-label={title} data-key="reader-annotation-drawer">
        {children}
      </aside>
    </div>
  )
}
