import type { RefObject } from 'preact'
import { useLayoutEffect, useState } from 'preact/hooks'
import { VarnelReaderDirectoryText } from '../../../text/groups/reader/directory-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import styles from './jump-capsule.module.css'

interface JumpCapsuleProps {
  readonly scroller: RefObject<HTMLElement | null>
  /** Changes whenever the list gets longer or shorter. */
  readonly rowCount: number
}

/** Leads to the two ends of a long list. */
export function JumpCapsule({ scroller, rowCount }: JumpCapsuleProps) {
  const text = useText(VarnelReaderDirectoryText)
  const [isAtTop, setIsAtTop] = useState(true)
  const [isAtBottom, setIsAtBottom] = useState(true)

  useLayoutEffect(() => {
    const list = scroller.current!
    const follow = () => {
      setIsAtTop(list.scrollTop <= 0)
      // Some screens leave the last fraction of a pixel unscrolled.
      setIsAtBottom(list.scrollTop + list.clientHeight >= list.scrollHeight - 1)
    }
    follow()
    list.addEventListener('scroll', follow, { passive: true })
    return () => list.removeEventListener('scroll', follow)
  }, [rowCount])

  const jump = (end: 'top' | 'bottom') => () => {
    const list = scroller.current!
    list.scrollTop = end === 'top' ? 0 : list.scrollHeight
  }
  return (
    <div class={styles.capsule}>
      <VarnelButton
        variant="plain"
        semanticLabel={text.toTop}
        leading={<VarnelIcon name="chevronRight" state="active" size={16} color="currentColor" quarterTurns={3} />}
        onPressed={isAtTop ? undefined : jump('top')}
        data-key="reader-directory-top"
      />
      <VarnelButton
        variant="plain"
        semanticLabel={text.toBottom}
        leading={<VarnelIcon name="chevronRight" state="active" size={16} color="currentColor" quarterTurns={1} />}
        onPressed={isAtBottom ? undefined : jump('bottom')}
        data-key="reader-directory-bottom"
      />
    </div>
  )
}
