import type { ComponentChildren } from 'preact'
import { useEffect, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { navigator } from '../../navigation/navigator'
import type { StackEntry } from '../../navigation/stack-entry'
import { VarnelEssayComponentText } from '../../text/groups/components/essay-text'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { useText } from '../../text/use-text'
import { Fingers } from './fingers'
import styles from './varnel-image-viewer.module.css'
import { ViewerStage } from './viewer-stage'

const fade: KeyframeAnimationOptions = { duration: 250, easing: 'cubic-bezier(0.2, 0, 0, 1)', fill: 'forwards' }

interface ViewerProps {
  entry: StackEntry
  /** Each fits its picture into the room that it is given. */
  pictures: readonly (() => ComponentChildren)[]
  initialIndex: number
}

export const VarnelImageViewer = {
  /**
   * Shows images full screen, one at a time; the promise ends when the reader closes them. An index outside the list
   * opens the nearest image.
   */
  async show<Image>(
    images: readonly Image[],
    initialIndex: number,
    draw: (image: Image) => ComponentChildren,
  ): Promise<void> {
    if (images.length === 0) return
    const index = Math.min(Math.max(initialIndex, 0), images.length - 1)
    const pictures = images.map((image) => () => draw(image))
    await navigator.show({
      kind: 'dialog',
      view: (entry) => <Viewer entry={entry} pictures={pictures} initialIndex={index} />,
    })
  },
}

function Viewer({ entry, pictures, initialIndex }: ViewerProps) {
  const text = useText(VarnelEssayComponentText)
  const { imageViewerClose } = useText(DirectMessageText)
  const surface = useRef<HTMLDivElement>(null)
  const pages = useRef<HTMLDivElement>(null)
  const stage = useMemo(() => new ViewerStage(pictures.length, initialIndex, () => navigator.close(entry)), [])
  const index = stage.index.value

  useLayoutEffect(() => {
    stage.show(pages.current!)
    void surface.current!.animate({ opacity: [0, 1] }, fade).finished.then(() => navigator.settle(entry))
  }, [])

  const isLeaving = entry.phase.value === 'leaving'
  useLayoutEffect(() => {
    if (isLeaving) void surface.current!.animate({ opacity: 0 }, fade).finished.then(() => navigator.unmount(entry))
  }, [isLeaving])

  useEffect(() => {
    const element = surface.current!
    element.focus({ preventScroll: true })
    const onWheel = (event: WheelEvent) => {
      event.preventDefault()
      if (event.ctrlKey) stage.grow({ x: event.clientX, y: event.clientY }, Math.exp(-event.deltaY / 100))
    }
    element.addEventListener('wheel', onWheel, { passive: false })
    const stop = new Fingers(element, stage).listen()
    return () => {
      element.removeEventListener('wheel', onWheel)
      stop()
    }
  }, [])

  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key === 'ArrowRight') stage.turn(-1)
    if (key === 'ArrowLeft') stage.turn(1)
  }

  const position = { index: index + 1, total: pictures.length }
  return (
    <div
      ref={surface}
      class={styles.surface}
      role="dialog"
      aria-modal="true"
      aria-label={text.imageSemanticLabel}
      tabIndex={-1}
      onKeyDown={onKeyDown}
    >
      <div ref={pages} class={styles.pages}>
        {pictures.map((picture, place) => (
          <div
            key={place}
            class={styles.page}
            role="img"
            aria-label={text.imageSemanticLabel}
            aria-hidden={place !== index}
          >
            <div class={styles.zoom}>{Math.abs(place - index) <= 1 && picture()}</div>
          </div>
        ))}
      </div>
      {pictures.length > 1 && (
        <p class={styles.position} aria-live="polite">
          <span aria-hidden="true">{text.imagePosition(position)}</span>
          <span class={styles.spoken}>{text.imagePositionSemanticLabel(position)}</span>
        </p>
      )}
      {/* Who has the page read out on a phone can neither tap the picture nor press Escape. */}
      <button type="button" class={styles.close} onClick={() => navigator.close(entry)} data-key="image-viewer-close">
        {imageViewerClose}
      </button>
    </div>
  )
}
