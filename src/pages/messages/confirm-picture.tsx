import { useLayoutEffect, useRef } from 'preact/hooks'
import { navigator } from '../../navigation/navigator'
import type { StackEntry } from '../../navigation/stack-entry'
import type { PreparedPicture } from '../../platform/prepare-picture'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import styles from './confirm-picture.module.css'
import { DirectMessageImageView } from './direct-message-image-view'

const fade: KeyframeAnimationOptions = { duration: 250, easing: 'cubic-bezier(0.2, 0, 0, 1)', fill: 'forwards' }

/** Shows the reader what they are about to send, as large as it goes. True when they agree. */
export async function confirmPicture({ bytes }: PreparedPicture): Promise<boolean> {
  const picture = new Blob([bytes])
  const isAgreed = await navigator.show<true>({
    kind: 'dialog',
    view: (entry) => <Preview entry={entry} picture={picture} />,
  })
  return isAgreed ?? false
}

function Preview({ entry, picture }: { readonly entry: StackEntry; readonly picture: Blob }) {
  const text = useText(DirectMessageText)
  const surface = useRef<HTMLDivElement>(null)
  const isLeaving = entry.phase.value === 'leaving'
  useLayoutEffect(() => {
    const { finished } = surface.current!.animate({ opacity: isLeaving ? 0 : [0, 1] }, fade)
    void finished.then(() => (isLeaving ? navigator.unmount(entry) : navigator.settle(entry)))
    if (!isLeaving) surface.current!.focus({ preventScroll: true })
  }, [isLeaving])
  const { cancel, send, image, imagePreviewTitle } = text
  const light = { foreground: '#fbf7f0', line: '#fbf7f0' }
  return (
    <div
      ref={surface}
      class={styles.surface}
      role="dialog"
      aria-modal="true"
      aria-label={imagePreviewTitle}
      tabIndex={-1}
    >
      <h2 class={styles.title}>{imagePreviewTitle}</h2>
      <div class={styles.picture} role="img" aria-label={image}>
        <DirectMessageImageView picture={picture} isWhole />
      </div>
      <div class={styles.actions}>
        <VarnelButton
          label={cancel}
          variant="bordered"
          size="large"
          surface={light}
          onPressed={() => navigator.close(entry)}
        />
        <VarnelButton
          label={send}
          size="large"
          onPressed={() => navigator.close(entry, true)}
          data-key="direct-message-image-send"
        />
      </div>
    </div>
  )
}
