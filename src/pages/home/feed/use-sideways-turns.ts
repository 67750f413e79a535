import type { RefObject } from 'preact'
import { useLayoutEffect } from 'preact/hooks'
import { dragPages } from '../../../reader/engine/body/page-drag'
import type { ReaderPageTurns } from '../../../reader/engine/body/page-keys'
import type { ReaderPager } from '../../../reader/engine/body/reader-pager'
import type { TextDirection } from '../../../reader/look/text-style'
import { turnByWheel } from './turn-by-wheel'

interface SidewaysTurns extends ReaderPageTurns {
  /** Undefined where the language isn't known. */
  readonly direction: TextDirection | undefined
}

const nothing = () => {}

/**
 * Lets a finger or a wheel turn the pages of a card from anywhere on it, not only from its words. A finger that pulls beyond the
 * last page asks for the next one as well.
 */
export function useSidewaysTurns(
  card: RefObject<HTMLElement | null>,
  pager: ReaderPager,
  { direction, onPreviousPage, onNextPage }: SidewaysTurns,
) {
  useLayoutEffect(() => {
    const side = direction === 'rtl' ? -1 : 1
    const pulls = { onPullBefore: nothing, onPullBehind: onNextPage }
    const letGo = dragPages(card.current!, pager, { isVertical: false, side, ...pulls })
    const onTurn = (step: number) => (step === side ? onNextPage() : onPreviousPage())
    const letWheelGo = turnByWheel(card.current!, { isVertical: false, onTurn })
    return () => {
      letGo()
      letWheelGo()
    }
  }, [pager, direction, onPreviousPage, onNextPage])
}
