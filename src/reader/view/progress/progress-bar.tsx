import { useSignal } from '@preact/signals'
import { useEffect } from 'preact/hooks'
import { splitChapterTitle } from '../../../text/chapter-title'
import { VarnelReaderTrialEndText } from '../../../text/groups/reader/chapter-end-text'
import { VarnelReaderProgressBarText } from '../../../text/groups/reader/chrome-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import type { TextDirection } from '../../look/text-style'
import { resolveReaderProgressTarget } from '../../session/progress-target'
import type { ReaderProgressBoundaryKind, ReaderProgressChapter } from '../../session/reader-bar'
import { SliderArea } from '../controls/slider-area'
import styles from './progress-bar.module.css'

export interface ReaderProgressBarProps {
  /** Of the book: the bar runs as its pages turn. */
  readonly direction?: TextDirection
  readonly chapterCount: number
  readonly chapterAt: (index: number) => ReaderProgressChapter
  readonly currentChapterIndex: number
  /** Where the reader is in the whole work, from 0 to 1. */
  readonly progressRatio: number
  /** -1 when no chapter can be reached. */
  readonly maxDraggableChapterIndex: number
  readonly boundaryKind: ReaderProgressBoundaryKind
  /** Told once, when a drag or a tap ends. */
  readonly onJump: (ratio: number) => void
  /** Without them the steps are disabled. */
  readonly onPreviousChapter?: () => void
  readonly onNextChapter?: () => void
  /** Leads back to where the reader was before the last jump, while there is such a place. */
  readonly onReturn?: () => void
}

interface Drag {
  readonly ratio: number
  /** The finger is where the reader can't go yet. */
  readonly isBeyond: boolean
  readonly isByKeys?: boolean
}

/** The thumb's half, kept free at both ends of the track. */
const margin = 9
const clamp = (value: number, highest = 1) => Math.min(Math.max(value, 0), highest)

/** Where the reader is in the whole work; dragged, it leads elsewhere. */
export function ReaderProgressBar(props: ReaderProgressBarProps) {
  const { chapterCount, chapterAt, progressRatio, onJump } = props
  const text = useText(VarnelReaderProgressBarText)
  const dragged = useSignal<Drag | null>(null)

  const last = Math.min(props.maxDraggableChapterIndex, chapterCount - 1)
  const canDrag = chapterCount > 0 && last >= 0
  const reach = canDrag ? (last + 1) / chapterCount : 0
  const drag = canDrag ? dragged.value : null

  const follow = (x: number, width: number) => {
    const room = width - 2 * margin
    if (room <= 0) return
    const ratio = clamp((x - margin) / room)
    dragged.value = { ratio: Math.min(ratio, reach), isBeyond: ratio > reach + 1e-6 }
  }
  const cancel = () => {
    dragged.value = null
  }
  const commit = () => {
    const ended = dragged.peek()
    cancel()
    if (!ended || !canDrag) return
    onJump(Math.min(ended.ratio, reach))
  }
  const step = (ratio: number) => {
    dragged.value = { ratio: clamp(ratio, reach), isBeyond: ratio > reach + 1e-6, isByKeys: true }
  }

  // Keys come in rows: the reader is taken along when they have stopped.
  const keyed = drag?.isByKeys ? drag.ratio : null
  useEffect(() => {
    if (keyed === null) return
    const timer = setTimeout(commit, 600)
    return () => clearTimeout(timer)
  }, [keyed])

  if (chapterCount < 1) return null
  const ratio = clamp(drag ? Math.min(drag.ratio, reach) : progressRatio)
  const index = drag
    ? resolveReaderProgressTarget(chapterCount, last, ratio).index
    : clamp(props.currentChapterIndex, chapterCount - 1)
  const chapter = chapterAt(index)
  const percent = Math.round(ratio * 100)
  const { displayNumber: number, title, direction } = chapter
  const valueText = number > 0 ? text.chapterPercent({ chapter: number, percent }) : `${title} · ${percent}%`
  const { rest } = splitChapterTitle(title)
  const label = number > 0 && rest ? `${text.chapterLabel({ chapter: number, title: rest })} · ${percent}%` : valueText

  return (
    <div class={styles.progress}>
      {drag ? (
        <div class={styles.preview} data-key="reader-progress-preview">
          <p class={styles.label} dir={direction}>
            {label}
          </p>
          {drag.isBeyond && <BoundaryHint kind={props.boundaryKind} chapter={chapterAt(last).displayNumber} />}
        </div>
      ) : (
        props.onReturn && (
          <VarnelPressable class={styles.return} onTap={props.onReturn} roomy data-key="reader-progress-return">
            {text.returnPrevious}
          </VarnelPressable>
        )
      )}
      <div class={styles.bar} dir={props.direction} data-key="reader-progress-bar">
        <VarnelPressable class={styles.step} onTap={props.onPreviousChapter} data-key="reader-progress-prev">
          {text.previousChapter}
        </VarnelPressable>
        <div class={styles.slider}>
          <SliderArea
            label={text.sliderSemanticLabel}
            valueText={valueText}
            value={ratio}
            min={0}
            max={1}
            step={0.01}
            isEnabled={canDrag}
            onFinger={follow}
            onRelease={commit}
            onCancel={cancel}
            onStep={step}
            onBlur={commit}
            data-key="reader-progress-slider"
          >
            <div class={styles.track} style={{ '--ratio': ratio, '--reach': reach }} data-enabled={canDrag}>
              <span class={styles.reach} data-key="reader-progress-ready-fill" />
              <span class={styles.thumb} />
            </div>
          </SliderArea>
        </div>
        <VarnelPressable class={styles.step} onTap={props.onNextChapter} data-key="reader-progress-next">
          {text.nextChapter}
        </VarnelPressable>
      </div>
    </div>
  )
}

/** Why the finger goes on and the thumb doesn't. */
function BoundaryHint({ kind, chapter }: { readonly kind: ReaderProgressBoundaryKind; readonly chapter: number }) {
  const text = useText(VarnelReaderProgressBarText)
  const trialEnd = useText(VarnelReaderTrialEndText)
  if (kind === 'none') return null
  const hints = {
    trial: chapter < 1 ? trialEnd.title : text.trialBoundaryHint({ chapter }),
    untranslated: chapter < 1 ? text.untranslatedBoundaryWithoutChapter : text.untranslatedBoundaryHint({ chapter }),
  }
  return <p class={styles.hint}>{hints[kind]}</p>
}
