import type { TargetedKeyboardEvent, TargetedMouseEvent } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { followFinger } from '../../../platform/finger-drag'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import type { HomeTrial } from './home-trial'
import styles from './trial-end.module.css'

interface TrialEndProps {
  readonly trial: HomeTrial
  readonly onContinue: () => void
}

/** Lies over the last page when the reader wants to go on. A tap beside the buttons, a swipe or a key leads back. */
export function TrialEnd({ trial, onContinue }: TrialEndProps) {
  const text = useText(VarnelHomeTrialText)
  const place = useRef<HTMLDivElement>(null)
  const back = () => {
    trial.isAtEnd.value = false
  }
  useLayoutEffect(
    () =>
      followFinger(place.current!, {
        takes: ({ across, down }) => Math.abs(across) > Math.abs(down),
        move: () => {},
        end: back,
        cancel: () => {},
      }),
    [trial],
  )
  // Whoever reads with keys, or has the page read out, hears of the end, and is back in the text after it.
  useLayoutEffect(() => {
    const end = place.current!
    const card = end.closest('article')!
    const focused = document.activeElement
    if (card.contains(focused) || focused?.contains(card)) end.focus({ preventScroll: true })
    return () => {
      if (!end.contains(document.activeElement)) return
      card.tabIndex = -1
      card.focus({ preventScroll: true })
    }
  }, [])
  const tap = ({ target }: TargetedMouseEvent<HTMLElement>) => {
    if (!(target as Element).closest('button')) back()
  }
  const press = ({ key }: TargetedKeyboardEvent<HTMLElement>) => {
    if (key === 'Escape') back()
  }
  const goesOn = trial.goesOn.value
  const title = goesOn ? text.endTitle : text.fullWorkFinishedTitle
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset belongs to a form.
    <div
      ref={place}
      role="group"
      aria-label={title}
      tabIndex={-1}
      class={trial.pages.pager.index.value === 0 ? `${styles.end} ${styles.belowHeader}` : styles.end}
      onClick={tap}
      onKeyDown={press}
      data-key="home-trial-end"
    >
      <div class={styles.words}>
        <p class={styles.title}>{title}</p>
        {goesOn && (
          <VarnelButton
            label={text.continueReading}
            size="large"
            onPressed={onContinue}
            data-key="home-trial-continue"
          />
        )}
        <VarnelButton
          label={text.backToTrial}
          variant="plain"
          size="small"
          surface={{ foreground: '#fbf7f0' }}
          onPressed={back}
          data-key="home-trial-back"
        />
      </div>
    </div>
  )
}
