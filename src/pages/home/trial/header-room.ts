import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderWorkCardResponse } from '../../../api/works/reader-work'
import { prepareWorkHeader } from '../../../common/works/work-header'
import { windowSize } from '../../../platform/screen'
import { inSpareFrame } from '../../../platform/spare-frames'
import { browserTextLayout } from '../../../reader/engine/layout/browser-text-layout'
import { measureText } from '../../../reader/engine/layout/text-layout'
import type { ReaderTextMetrics } from '../../../reader/engine/values/text-metrics'
import { uiTextStyle } from '../../../reader/look/design-text-style'
import { VarnelFormat } from '../../../text/format'

/** How high the header is once the reader has turned the first page, and how high all above the summary is before. */
const foldedHeight = 60
const headHeight = 150
const gap = 16
const summaryPadding = 12
const mostSummaryLines = 4
const largestScale = 1.3
/** What the first page keeps for the text, however low the window is. */
const fewestTextLines = 3

/** What the unfolded header of a work takes on the first page of its text. */
interface HeaderRoom {
  /** 0 for a window that is too low: then the header is folded from the start. */
  readonly inset: number
  readonly summaryLines: number
}

const foldedRoom: HeaderRoom = { inset: 0, summaryLines: 0 }

/** What a page of text has below the folded header. */
export type TextRoom = Pick<ReaderTextMetrics, 'width' | 'pageHeight' | 'textScale'>

/** The room that the header of one card takes, known before the card is drawn. */
export class TrialHeaderRoom {
  private readonly textRoom = signal<TextRoom | null>(null)

  constructor(private readonly work: ReadonlySignal<ReaderWorkCardResponse>) {}

  readonly room = computed(() =>
    this.textRoom.value ? headerRoomOf(this.work.value, this.textRoom.value) : foldedRoom,
  )

  /** Told before the first frame, so that the header stands still from then on. */
  fit({ width, pageHeight, textScale }: TextRoom): void {
    const known = this.textRoom.peek()
    if (known?.width === width && known.pageHeight === pageHeight && known.textScale === textScale) return
    this.textRoom.value = { width, pageHeight, textScale }
  }

  /** Measures what the card would have to measure when it is drawn. */
  prepare(textRoom: TextRoom): void {
    inSpareFrame(() => {
      this.fit(textRoom)
      this.room.peek()
    })
    const { title, metadataLocale } = this.work.peek()
    void prepareWorkHeader(VarnelFormat.bareTitle(title), metadataLocale, textRoom.width)
  }
}

function headerRoomOf({ summary, metadataLocale }: ReaderWorkCardResponse, room: TextRoom): HeaderRoom {
  // Letters that large leave room for one thing only, and that is the story.
  if (room.textScale > largestScale) return foldedRoom
  const style = { ...uiTextStyle('text5', 400), locale: metadataLocale ?? undefined }
  const lineHeight = 16 * room.textScale
  const windowHeight = windowSize.height.value
  const isLargeScreen = Math.min(windowSize.width.value, windowHeight) >= 600
  const mostHeight = isLargeScreen ? 360 : 0.4 * windowHeight
  const most = Math.min(mostHeight, foldedHeight + room.pageHeight - fewestTextLines * 29 * room.textScale)
  const heightWith = (lines: number) =>
    headHeight + gap + lineHeight + (lines > 0 ? lines * lineHeight + summaryPadding : 0)
  let lines = summary.trim() === '' ? 0 : Math.min(mostSummaryLines, linesOf(summary.trim(), room, style))
  while (lines > 0 && heightWith(lines) > most) lines--
  const height = heightWith(lines)
  return height > most ? foldedRoom : { inset: Math.ceil(height - foldedHeight), summaryLines: lines }
}

const linesOf = (text: string, { width, textScale }: TextRoom, style: ReturnType<typeof uiTextStyle>): number =>
  measureText(
    browserTextLayout,
    {
      pieces: [{ text }],
      style,
      direction: 'ltr',
      align: 'start',
      width,
      textScale,
    },
    ({ lines }) => lines.length,
  )
