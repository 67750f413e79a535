import { useSignal } from '@preact/signals'
import { useRef } from 'preact/hooks'
import styles from './scale-slider.module.css'
import { SliderArea } from './slider-area'

interface ReaderSettingScaleSliderProps {
  /** Shown in the thumb. */
  readonly label: string
  readonly position: number
  readonly count: number
  readonly lowLabel: string
  readonly highLabel: string
  readonly onChanged: (position: number) => void
  readonly 'data-key'?: string
}

/** Sets one of a few positions that have no names of their own, between two that have. */
export function ReaderSettingScaleSlider(props: ReaderSettingScaleSliderProps) {
  const { label, position, count, lowLabel, highLabel, onChanged } = props
  const last = count - 1
  const fingerShare = useSignal<number | null>(null)
  const before = useRef(position)
  const change = (wanted: number) => {
    const next = Math.min(Math.max(wanted, 0), last)
    if (next !== position) onChanged(next)
  }
  const follow = (x: number, width: number, isFirst: boolean) => {
    if (isFirst) before.current = position
    if (width <= 0) return
    fingerShare.value = Math.min(Math.max(x / width, 0), 1)
    change(Math.round(fingerShare.value * last))
  }
  const release = () => {
    fingerShare.value = null
  }
  const share = fingerShare.value ?? position / last
  return (
    <div class={styles.scale}>
      {/* For fingers: keys and screen readers move the slider between them. */}
      <button
        type="button"
        class={styles.end}
        tabIndex={-1}
        aria-hidden="true"
        onClick={() => change(position - 1)}
        data-key="reader-scale-slider-decrease"
      >
        {lowLabel}
      </button>
      <div class={styles.way}>
        <SliderArea
          label={label}
          valueText={`${lowLabel} ${position}/${last} ${highLabel}`}
          value={position}
          min={0}
          max={last}
          step={1}
          isEnabled
          onFinger={follow}
          onRelease={release}
          onCancel={() => {
            release()
            change(before.current)
          }}
          onStep={change}
          data-key={props['data-key']}
        >
          <div class={styles.track} data-dragged={fingerShare.value !== null} aria-hidden="true">
            <span style={{ 'flex-grow': share }} />
            <span class={styles.thumb}>
              <span class={styles.label}>{label}</span>
            </span>
            <span style={{ 'flex-grow': 1 - share }} />
          </div>
        </SliderArea>
      </div>
      <button
        type="button"
        class={styles.end}
        tabIndex={-1}
        aria-hidden="true"
        onClick={() => change(position + 1)}
        data-key="reader-scale-slider-increase"
      >
        {highLabel}
      </button>
    </div>
  )
}
