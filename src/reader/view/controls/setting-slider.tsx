import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useRef } from 'preact/hooks'
import styles from './setting-slider.module.css'
import { SliderArea } from './slider-area'

export interface ReaderSettingSliderProps {
  readonly label: string
  readonly value: number
  readonly min: number
  readonly max: number
  /** Without it every value can be had. */
  readonly step?: number
  readonly onChanged: (value: number) => void
  /** Shown in the thumb. */
  readonly valueLabel?: string
  /** What the slider's ends stand for. With a step, a tap on an end goes one on. */
  readonly leading?: ComponentChildren
  readonly trailing?: ComponentChildren
  readonly isEnabled?: boolean
  readonly 'data-key'?: string
}

/** The ends are 26 pixels wide, the thumb 40; the middle of the thumb is where the finger is. */
const end = 26
const thumb = 40

/** Sets one of many values. The thumb goes with the finger, and settles on a step when it is let go. */
export function ReaderSettingSlider(props: ReaderSettingSliderProps) {
  const { value, min, max, step, onChanged, isEnabled = true } = props
  const clamp = (wanted: number) => Math.min(Math.max(wanted, min), max)
  const share = (clamp(value) - min) / (max - min)
  const fingerShare = useSignal<number | null>(null)
  const before = useRef(value)
  /** The finger came down on an end and hasn't left it: 1 goes on by a step, -1 back. */
  const pressedEnd = useRef<1 | -1 | 0>(0)

  const follow = (x: number, width: number, isFirst: boolean) => {
    const nextEnd = !step ? 0 : x < end ? -1 : x > width - end ? 1 : 0
    if (isFirst) {
      before.current = value
      pressedEnd.current = nextEnd
    }
    if (pressedEnd.current !== 0 && pressedEnd.current === nextEnd) return
    pressedEnd.current = 0
    const travel = width - 2 * end - thumb
    if (travel <= 0) return
    const reached = Math.min(Math.max((x - end - thumb / 2) / travel, 0), 1)
    fingerShare.value = reached
    const raw = min + reached * (max - min)
    onChanged(step ? clamp(min + Math.round((raw - min) / step) * step) : raw)
  }
  const release = () => {
    fingerShare.value = null
    const next = clamp(value + pressedEnd.current * (step ?? 0))
    if (next !== value) onChanged(next)
    pressedEnd.current = 0
  }
  const cancel = () => {
    const hasMoved = fingerShare.peek() !== null
    fingerShare.value = null
    pressedEnd.current = 0
    if (hasMoved) onChanged(before.current)
  }

  return (
    <SliderArea
      label={props.label}
      valueText={props.valueLabel}
      value={value}
      min={min}
      max={max}
      step={step ?? (max - min) / 20}
      isEnabled={isEnabled}
      onFinger={follow}
      onRelease={release}
      onCancel={cancel}
      onStep={onChanged}
      data-key={props['data-key']}
    >
      <div
        class={styles.track}
        style={{ '--share': fingerShare.value ?? share }}
        data-enabled={isEnabled}
        data-dragged={fingerShare.value !== null}
        aria-hidden="true"
      >
        <span class={styles.end}>{props.leading}</span>
        <span class={styles.end}>{props.trailing}</span>
        <span class={styles.thumb}>{props.valueLabel}</span>
      </div>
    </SliderArea>
  )
}
