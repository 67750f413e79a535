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

/** Lies over the last page when the reader wants to go on. A tap beside the buttons or a swipe leads back. */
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
  const goesOn = trial.goesOn.value
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same as the button that leads back.
    // biome-ignore lint/a11y/noStaticElementInteractions: the same as the button that leads back.
    <div ref={place} class={styles.end} onClick={back} data-key="home-trial-end">
      <div class={styles.words}>
        <p class={styles.title}>{goesOn ? text.endTitle : text.fullWorkFinishedTitle}</p>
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
