import type { ReaderEssay, ReaderEssayImage } from '../../../api/essays/essay'
import { readerParagraphs } from '../../../api/reader/chapter/chapter-paragraph'
import { browserTextLayout } from '../../../reader/engine/layout/browser-text-layout'
import { measureText } from '../../../reader/engine/layout/text-layout'
import { ReaderIncrementalChapterPaginator } from '../../../reader/engine/pagination/incremental-paginator'
import { paginateInFrames } from '../../../reader/engine/pagination/paginate-in-frames'
import type { ReaderTextMetrics } from '../../../reader/engine/values/text-metrics'
import type { ReaderTextPage } from '../../../reader/engine/values/text-page'
import { ReaderAnnotationOptions } from '../../../reader/look/annotation-options'
import { serifTextStyle } from '../../../reader/look/design-text-style'
import { ReaderReadingOptions } from '../../../reader/look/reading-options'
import { readerTextStyle } from '../../../reader/look/reading-text-style'

export interface EssayRoom {
  readonly width: number
  readonly height: number
  readonly textScale: number
}

export interface EssayPage {
  /** Who wrote it and what it is called stand on the first page. */
  readonly isFirst: boolean
  readonly text: ReaderTextPage | null
  readonly image: ReaderEssayImage | null
}

const authorHeight = 40
const gap = 12
/** How much of a page a picture needs to stand below words. */
const leastForImage = 0.35

const options = { ...ReaderReadingOptions.defaults, firstLineIndent: false }
const rightToLeft = /^[^\p{L}]*[\p{Script=Arabic}\p{Script=Hebrew}]/u

interface EssayLayoutOptions {
  /** Told of the first page at once, so that a card is never empty, and then of all. */
  readonly show: (pages: readonly EssayPage[], areAll: boolean) => void
  /** Ends when no finger moves the cards. */
  readonly rest: () => Promise<void>
}

/** Makes an essay into pages of a card: its words first, then the pictures that found no room below them. Returns how to stop. */
export function layOutEssay(essay: ReaderEssay, room: EssayRoom, options: EssayLayoutOptions): () => void {
  const stop = new AbortController()
  void layOutUntil(stop.signal, essay, room, options)
  return () => stop.abort()
}

async function layOutUntil(
  signal: AbortSignal,
  essay: ReaderEssay,
  room: EssayRoom,
  { show, rest }: EssayLayoutOptions,
) {
  const { text, metrics } = settingOf(essay, room)
  const words = new ReaderIncrementalChapterPaginator(text, metrics, browserTextLayout)
  // Letters used for the first time make the title alone as much work as a frame has room for.
  if (!(await paginateInFrames(words, { signal, rest, isEnough: () => words.pages.length > 0 }))) return
  if (!words.isComplete) {
    const [first = null] = words.pages
    show([{ isFirst: true, text: first, image: null }], false)
  }
  if (await paginateInFrames(words, { signal, rest })) show(withImages(words.pages, essay.images, metrics), true)
}

function settingOf(essay: ReaderEssay, { width, height, textScale }: EssayRoom) {
  const textDirection = rightToLeft.test(essay.plainText) ? 'rtl' : 'ltr'
  const titleStyle = serifTextStyle('text2', 700)
  const title = { pieces: [{ text: essay.title ?? '' }], style: titleStyle, width, textScale } as const
  const titleHeight = essay.title
    ? measureText(browserTextLayout, { ...title, direction: textDirection, align: 'start' }, (text) => text.height) +
      gap
    : 0
  const metrics: ReaderTextMetrics = {
    width,
    firstPageHeight: height - authorHeight - gap - titleHeight,
    pageHeight: height,
    baseStyle: readerTextStyle(options, null),
    textScale,
    textDirection,
    textAlign: 'start',
    annotationOptions: ReaderAnnotationOptions.defaults,
    readingOptions: options,
    chapterEndMinHeight: 0,
  }
  const paragraphs = readerParagraphs({ body: essay.plainText })
  const text = { chapterId: essay.essayId, heading: null, paragraphs, annotations: [], footnotes: [] }
  return { text, metrics }
}

function withImages(
  texts: readonly ReaderTextPage[],
  essayImages: readonly ReaderEssayImage[],
  metrics: ReaderTextMetrics,
): readonly EssayPage[] {
  const pages: EssayPage[] = texts.map((page, index) => ({ isFirst: index === 0, text: page, image: null }))
  if (pages.length === 0) pages.push({ isFirst: true, text: null, image: null })

  const images = [...essayImages]
  const last = pages.at(-1)!
  const free = last.text?.remainingHeight ?? metrics.firstPageHeight
  if (free - gap >= leastForImage * metrics.pageHeight) pages.splice(-1, 1, { ...last, image: images.shift() ?? null })
  return [...pages, ...images.map((image) => ({ isFirst: false, text: null, image }))]
}
