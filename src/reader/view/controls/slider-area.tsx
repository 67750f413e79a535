import type { ComponentChildren } from 'preact'
import { useRef } from 'preact/hooks'
import styles from './slider-area.module.css'

export interface SliderAreaProps {
  readonly label: string
  /** What is read out instead of the bare number. */
  readonly valueText?: string
  readonly value: number
  readonly min: number
  readonly max: number
  /** How far one press of an arrow key goes. */
  readonly step: number
  readonly isEnabled: boolean
  /** Where the finger is, from the side on which reading begins, and how wide the area is. `isFirst`: it just came down. */
  readonly onFinger: (x: number, width: number, isFirst: boolean) => void
  readonly onRelease?: () => void
  /** The finger turned out to scroll: what it did on its way counts for nothing. */
  readonly onCancel?: () => void
  /** The keyboard, or somebody who has the page read out, moved the slider. */
  readonly onStep: (value: number) => void
  readonly onBlur?: () => void
  readonly children: ComponentChildren
  readonly 'data-key'?: string
}

/**
 * Takes fingers and keys for whatever is drawn as a slider. The browser's own slider lies in it unseen, for the
 * keyboard and screen readers: its thumb is too small for fingers.
 */
export function SliderArea(props: SliderAreaProps) {
  const { isEnabled, onFinger, onRelease, onCancel } = props
  const finger = useRef<number | null>(null)

  const report = (event: PointerEvent, isFirst: boolean) => {
    const area = event.currentTarget as HTMLElement
    const { left, right, width } = area.getBoundingClientRect()
    const isMirrored = getComputedStyle(area).direction === 'rtl'
    onFinger(isMirrored ? right - event.clientX : event.clientX - left, width, isFirst)
  }
  const start = (event: PointerEvent) => {
    if (!isEnabled || finger.current !== null || event.button !== 0) return
    finger.current = event.pointerId
    const area = event.currentTarget as HTMLElement
    area.setPointerCapture(event.pointerId)
    report(event, true)
  }
  const end = (event: PointerEvent, tell?: () => void) => {
    if (event.pointerId !== finger.current) return
    finger.current = null
    tell?.()
  }

  return (
    <div
      class={styles.area}
      onPointerDown={start}
      onPointerMove={(event) => event.pointerId === finger.current && report(event, false)}
      onPointerUp={(event) => end(event, onRelease)}
      onPointerCancel={(event) => end(event, onCancel)}
    >
      <input
        type="range"
        class={styles.keys}
        aria-label={props.label}
        aria-valuetext={props.valueText}
        min={props.min}
        max={props.max}
        step={props.step}
        value={props.value}
        disabled={!isEnabled}
        onInput={(event) => props.onStep(event.currentTarget.valueAsNumber)}
        onBlur={props.onBlur}
        data-key={props['data-key']}
      />
      {props.children}
    </div>
  )
}
