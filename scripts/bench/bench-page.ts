import '../../src/ui/type/typography.css'
import { ReaderChapterResponse } from '../../src/api/reader/chapter/chapter-response'
import { browserTextLayout } from '../../src/reader/engine/layout/browser-text-layout'
import type { ReaderChapterText } from '../../src/reader/engine/pagination/chapter-text'
import { ReaderIncrementalChapterPaginator } from '../../src/reader/engine/pagination/incremental-paginator'
import { ReaderPaginator } from '../../src/reader/engine/pagination/reader-paginator'
import { prepareReaderChapter } from '../../src/reader/engine/typography/chapter-preparation'
import { ReaderTextMetrics } from '../../src/reader/engine/values/text-metrics'
import { ReaderAnnotationOptions } from '../../src/reader/look/annotation-options'
import { ReaderReadingOptions } from '../../src/reader/look/reading-options'
import { readerTextStyle } from '../../src/reader/look/reading-text-style'
import { chinese, english, french, type Prose, proseParagraphs } from './prose'

function metricsFor(tag: string): ReaderTextMetrics {
  const metrics: ReaderTextMetrics = {
    width: 350,
    firstPageHeight: 700,
    pageHeight: 700,
    baseStyle: readerTextStyle(ReaderReadingOptions.defaults, tag),
    textScale: 1,
    textDirection: 'ltr',
    textAlign: 'start',
    annotationOptions: ReaderAnnotationOptions.defaults,
    readingOptions: ReaderReadingOptions.defaults,
    chapterEndMinHeight: 0,
  }
  return ReaderTextMetrics.forLocale(metrics, tag)
}

/** A chapter as the server would send it; a rich one has notes, comments and styles all over. */
function chapterOf(prose: Prose, texts: readonly string[], isRich: boolean): ReaderChapterResponse {
  const spans = (text: string, index: number) => [
    { start_offset: 0, end_offset: text.length, kind: 'language', value: prose.tag },
    ...(index % 2 === 0 ? [{ start_offset: 20, end_offset: 30, kind: 'italic' }] : []),
    ...(index % 8 === 0 ? [{ start_offset: 40, end_offset: 41, kind: 'sup' }] : []),
  ]
  return ReaderChapterResponse({
    chapter_id: 'bench',
    locale: prose.tag,
    paragraphs: texts.map((body, index) => ({
      paragraph_id: `${index}`,
      paragraph_index: index,
      body,
      comment_count: isRich ? index % 3 : 0,
      inline_styles: isRich ? spans(body, index) : [],
    })),
    footnotes: isRich
      ? texts
          .map((_, index) => ({
            footnote_no: index + 1,
            paragraph_index: index,
            body: 'x',
            ...(index % 4 === 0 && { start_offset: 50, end_offset: 51 }),
          }))
          .filter((_, index) => index % 2 === 0)
      : [],
  })
}

const textOf = (chapter: ReaderChapterResponse): ReaderChapterText => ({
  chapterId: chapter.chapterId,
  heading: null,
  paragraphs: chapter.paragraphs,
  annotations: chapter.inlineAnnotations,
  footnotes: chapter.footnotes,
})

const host = document.createElement('div')
host.setAttribute('style', 'position:fixed;inset:0;contain:strict;visibility:hidden')
document.body.append(host)

const samples: Readonly<Record<string, readonly [Prose, number, boolean]>> = {
  'Chinese, 10,000 characters': [chinese, 10_000, false],
  'Chinese, 100,000 characters': [chinese, 100_000, false],
  'English, 10,000 characters': [english, 10_000, false],
  'English, 100,000 characters': [english, 100_000, false],
  'Chinese, 100,000 characters with notes': [chinese, 100_000, true],
  'French, 100,000 characters with notes and hyphens': [french, 100_000, true],
}

let texts: readonly string[] = []
let chapter: ReaderChapterText
let metrics: ReaderTextMetrics
let stepped: ReaderIncrementalChapterPaginator
/** Short chapters are laid out several times, so that there is something to measure. */
let times = 1

const paginator = () => new ReaderIncrementalChapterPaginator(chapter, metrics, browserTextLayout)

const bench = {
  samples: Object.keys(samples),

  async prepare(name: string) {
    const [prose, characters, isRich] = samples[name]!
    texts = proseParagraphs(prose, characters)
    times = 100_000 / characters
    metrics = metricsFor(prose.tag)
    const response = chapterOf(prose, texts, isRich)
    chapter = textOf(response)
    await prepareReaderChapter(response, 'serif')
    await document.fonts.ready
  },

  /** The browser's own work for the text, with nothing read back. */
  browserAlone() {
    const { lineHeight, fontFamily } = metrics.baseStyle
    for (let time = 0; time < times; time++) {
      const paragraphs = texts.map((text) => {
        const paragraph = document.createElement('p')
        paragraph.setAttribute('style', `margin:0;width:350px;font:400 16px/${lineHeight} ${fontFamily}`)
        paragraph.textContent = text
        return paragraph
      })
      host.replaceChildren(...paragraphs)
      void host.lastElementChild?.getBoundingClientRect()
    }
    host.replaceChildren()
  },

  allPages() {
    for (let time = 0; time < times; time++) ReaderPaginator.layout(chapter, metrics, browserTextLayout)
  },

  firstPage() {
    for (let time = 0; time < times; time++) {
      const opened = paginator()
      opened.step(1)
      opened.close()
    }
  },

  openForSteps() {
    stepped = paginator()
  },

  /** What one frame does of a layout in the background; returns whether it was the last. */
  nextStep(): boolean {
    stepped.stepFor(8)
    return stepped.isComplete
  },
}

Object.assign(window, { bench })
