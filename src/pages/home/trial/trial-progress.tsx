import { useLayoutEffect, useRef } from 'preact/hooks'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { useText } from '../../../text/use-text'
import type { HomeTrial } from './home-trial'
import styles from './trial-progress.module.css'

const mostDots = 8

/** Where the reader is among the pages of an opening. The room is kept until their number is known. */
export function TrialProgress({ trial }: { readonly trial: HomeTrial }) {
  const text = useText(VarnelHomeTrialText)
  const row = useRef<HTMLDivElement>(null)
  const { pager } = trial.pages
  const total = trial.pageCount.value
  const dots = Math.min(total, mostDots)

  // Each dot grows and glows as its page comes near, without being drawn anew.
  useLayoutEffect(() => {
    const show = () => {
      const seen = Math.min(Math.max(pager.seenIndex, 0), dots - 1)
      for (const [index, dot] of [...row.current!.children].entries()) {
        ;(dot as HTMLElement).style.setProperty('--near', String(Math.max(0, 1 - Math.abs(index - seen))))
      }
    }
    show()
    const card = row.current!.closest('article')!
    const stop = pager.index.subscribe(show)
    card.addEventListener('scroll', show, true)
    return () => {
      stop()
      card.removeEventListener('scroll', show, true)
    }
  }, [pager, dots])

  const page = pager.index.value + 1
  return (
    <div
      class={styles.progress}
      style={{ opacity: trial.isCountCertain.value ? 1 : 0 }}
      role="img"
      aria-label={text.progressSemanticLabel({ page, total })}
    >
      <div ref={row} class={total > mostDots ? `${styles.dots} ${styles.goesOn}` : styles.dots}>
        {Array.from({ length: dots }, (_, index) => (
          <span key={index} class={styles.dot} />
        ))}
      </div>
      <span class={styles.number}>
        {page} / {total}
      </span>
    </div>
  )
}
