import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { isBackSwipe } from '../../../navigation/back-swipe'
import { followFinger } from '../../../platform/finger-drag'
import { useReaderPageKeys } from '../../engine/body/page-keys'
import { readerTapZone } from '../../engine/body/tap-zone'
import type { TextDirection } from '../../look/text-style'
import styles from './stage.module.css'

interface ReaderEmptyStageProps {
  readonly onToggleChrome: () => void
  /** Null where chapters are scrolled: there is nothing to turn. */
  readonly turns: { readonly onPreviousPage: () => void; readonly onNextPage: () => void } | null
  readonly direction: TextDirection
  readonly children: ComponentChildren
}

/** How far a finger goes until it has turned the page, in pixels. */
const turnLength = 56

/** Stands in the place of a text that can't be shown. Taps, swipes and keys lead on and back as they do from a page. */
export function ReaderEmptyStage({ onToggleChrome, turns, direction, children }: ReaderEmptyStageProps) {
  const stage = useRef<HTMLDivElement>(null)
  const { onPreviousPage, onNextPage } = turns ?? { onPreviousPage: onToggleChrome, onNextPage: onToggleChrome }
  useReaderPageKeys(stage, turns && direction, { onPreviousPage, onNextPage })

  const canTurn = turns !== null
  useLayoutEffect(() => {
    if (!canTurn) return
    let hasTurned = false
    const end = () => {
      hasTurned = false
    }
    return followFinger(stage.current!, {
      takes: (start) => Math.abs(start.across) > Math.abs(start.down) && !isBackSwipe(document.documentElement, start),
      move(across) {
        if (hasTurned || Math.abs(across) < turnLength) return
        hasTurned = true
        if (across < 0 === (direction === 'ltr')) onNextPage()
        else onPreviousPage()
      },
      end,
      cancel: end,
    })
  }, [canTurn, direction, onPreviousPage, onNextPage])

  const tap = ({ clientX, target }: MouseEvent) => {
    if ((target as Element).closest('button')) return
    const { left, width } = stage.current!.getBoundingClientRect()
    const zone = canTurn ? readerTapZone(clientX - left, width, direction) : 'chrome'
    if (zone === 'chrome') onToggleChrome()
    else if (zone === 'next') onNextPage()
    else onPreviousPage()
  }
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keys that turn pages work here, too, and the bars are in sight.
    // biome-ignore lint/a11y/noStaticElementInteractions: the same.
    <div ref={stage} class={styles.empty} onClick={tap} data-key="reader-empty-stage">
      {children}
    </div>
  )
}
