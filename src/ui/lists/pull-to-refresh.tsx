import { useEffect, useRef, useState } from 'preact/hooks'
import { followFinger } from '../../platform/finger-drag'
import { scrollerAround } from '../layout/scroller-around'
import { VarnelSpinner } from '../states/varnel-spinner'
import styles from './pull-to-refresh.module.css'

/** How far the content must be pulled down, in pixels, and how much it lags behind the finger. */
const farEnough = 56
const resistance = 0.45

interface PullToRefreshProps {
  /** Ends when the new content is there, or couldn't be had. */
  readonly onRefresh: () => Promise<unknown>
}

/** Stands first in what scrolls: pulled down there, it asks for newer content. */
export function PullToRefresh({ onRefresh }: PullToRefreshProps) {
  const room = useRef<HTMLDivElement>(null)
  const refresh = useRef(onRefresh)
  refresh.current = onRefresh
  const [isRefreshing, setRefreshing] = useState(false)

  // Not before the first frame: the browser would have to style the whole page just to answer.
  useEffect(() => {
    const element = room.current!
    const scroller = scrollerAround(element)
    if (!scroller) return
    let pulled = 0
    let isBusy = false
    const open = (pixels: number) => {
      pulled = pixels
      element.style.height = `${pixels}px`
      element.style.setProperty('--pulled', String(Math.min(1, pixels / farEnough)))
    }
    const rest = () => {
      delete element.dataset.held
      open(isBusy ? farEnough : 0)
    }
    return followFinger(scroller, {
      takes({ target, across, down }) {
        const isMine = down > Math.abs(across) && !isBusy && isAtTop(target, scroller)
        if (isMine) element.dataset.held = ''
        return isMine
      },
      move: (_, down) => open(Math.max(0, down * resistance)),
      end() {
        if (pulled >= farEnough) {
          isBusy = true
          setRefreshing(true)
          void refresh.current().finally(() => {
            isBusy = false
            setRefreshing(false)
            rest()
          })
        }
        rest()
      },
      cancel: rest,
    })
  }, [])

  return (
    <div ref={room} class={styles.room} aria-hidden={!isRefreshing} aria-busy={isRefreshing}>
      <div class={isRefreshing ? styles.spinner : `${styles.spinner} ${styles.still}`}>
        <VarnelSpinner size={20} />
      </div>
    </div>
  )
}

/** Whether nothing under the finger, up to the scroller itself, could scroll up instead. */
function isAtTop(target: Element, scroller: Element): boolean {
  for (let element: Element | null = target; element; element = element.parentElement) {
    if (element.scrollTop > 0) return false
    if (element === scroller) return true
  }
  return false
}
