/*
 * Renders the page components in boxes of fixed height: ambient headers, a scrollbar around a long
 * list, a narrow page and a full page. One slider sets the progress of all the headers together,
 * and the list and its scrollbar are tied by a shared ref.
 */
import { useRef, useState } from 'preact/hooks'
import type { Rgb } from '../../../core/cover-colors'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelAmbientHeader } from '../../../ui/page/varnel-ambient-header'
import { VarnelNarrowPage } from '../../../ui/page/varnel-narrow-page'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelScrollbar } from '../../../ui/page/varnel-scrollbar'
import { useSample } from '../sample'
import { Stack } from '../specimen'

/**
 * Each header also gets the colour after its own; the last has none and gets null.
 */
const colors: Rgb[] = [
  [211, 63, 44],
  [47, 111, 143],
  [77, 122, 60],
]

export default function Page() {
  const { title, sentence, label } = useSample()
  // Serves as the scrollbar's scroller and for its label, which reads it without a null check, so
  // the label may only be built once the list is mounted. The label divides by the 40px row
  // height: scrolled to 100 it gives round(2.5) + 1, item 4. Change both heights together.
  const list = useRef<HTMLUListElement>(null)
  // Runs from 0 to 1, as the slider does, and starts halfway.
  const [progress, setProgress] = useState(0.5)
  return (
    <Stack>
      {colors.map((color, place) => (
        <div key={place} style={{ height: '140px', overflow: 'hidden' }}>
          <VarnelAmbientHeader color={color} nextColor={colors[place + 1] ?? null} progress={progress} />
        </div>
      ))}
      <input
        aria-label="progress"
        type="range"
        min="0"
        max="1"
        step="0.01"
        value={progress}
        onInput={(event) => setProgress(event.currentTarget.valueAsNumber)}
      />
      <div style={{ height: '320px', display: 'flex' }}>
        <VarnelScrollbar
          scroller={list}
          showThumb
          labelBuilder={() => `${title} ${Math.round(list.current!.scrollTop / 40) + 1}`}
        >
          <ul ref={list} style={{ 'overflow-y': 'auto' }} data-key="long-list">
            {Array.from({ length: 300 }, (_, number) => (
              <li key={number} style={{ height: '40px' }}>
                {title} {number + 1}
              </li>
            ))}
          </ul>
        </VarnelScrollbar>
      </div>
      <div style={{ height: '280px', outline: '1px solid var(--border)' }}>
        <VarnelNarrowPage title={title}>
          <p>{sentence}</p>
          <VarnelButton label={label} size="large" onPressed={() => {}} />
        </VarnelNarrowPage>
      </div>
      <div style={{ height: '280px', outline: '1px solid var(--border)' }}>
        <VarnelPage title={title} backLabel={label}>
          <p>{sentence}</p>
          <VarnelButton label={label} size="large" onPressed={() => {}} />
        </VarnelPage>
      </div>
    </Stack>
  )
}
