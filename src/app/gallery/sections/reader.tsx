import { useEffect, useMemo, useState } from 'preact/hooks'
import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import { textScale } from '../../../platform/screen'
import { ReaderHighlightSheet } from '../../../reader/engine/highlights/highlight-sheet'
import { browserTextLayout } from '../../../reader/engine/layout/browser-text-layout'
import { ReaderChapterEndMark } from '../../../reader/engine/page/chapter-end-mark'
import { ReaderPagedText } from '../../../reader/engine/page/paged-text'
import {
  measureReaderChapterEndBarHeight,
  measureReaderChapterEndMarkHeight,
} from '../../../reader/engine/pagination/chapter-heading-height'
import { ReaderPaginator } from '../../../reader/engine/pagination/reader-paginator'
import type { ReaderSelectionMenuActions } from '../../../reader/engine/selection/menu-actions'
import { ReaderSelection } from '../../../reader/engine/selection/reader-selection'
import { ReaderSelectionScope } from '../../../reader/engine/selection/selection-scope'
import type { ReaderTextSelection } from '../../../reader/engine/selection/text-selection'
import { ReaderChapterHeading } from '../../../reader/engine/values/chapter-heading'
import { ReaderTextMetrics } from '../../../reader/engine/values/text-metrics'
import type { ReaderMentionDisplay } from '../../../reader/look/annotation-options'
import { ReaderPalette } from '../../../reader/look/reader-palette'
import { ReaderReadingOptions, readerMarginWidths } from '../../../reader/look/reading-options'
import { readerTextStyle } from '../../../reader/look/reading-text-style'
import { VarnelToastHost } from '../../../ui/toast/toast-host'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { loadSampleChapter, sampleChapters, sampleMarks } from '../reader-chapter'
import { SampleHighlights } from '../reader-highlights'
import styles from './reader.module.css'

// ?only=reader&chapter=type-museum-1&page=3&colorTheme=night&fontSize=20&bare opens one page as it is wanted.
const wanted = new URLSearchParams(location.search)
const isAlone = wanted.get('only') === 'reader'

const fromAddress = (options: ReaderReadingOptions): ReaderReadingOptions =>
  Object.fromEntries(
    Object.entries(options).map(([name, value]) => {
      const text = wanted.get(name)
      return [name, text === null ? value : typeof value === 'string' ? text : JSON.parse(text)]
    }),
  ) as unknown as ReaderReadingOptions

/** Sample chapters as the reader shows them, page by page. */
export default function Reader() {
  const [chapterId, setChapterId] = useState(wanted.get('chapter') ?? sampleChapters[0]!)
  const [options] = useState(() => fromAddress(ReaderReadingOptions.defaults))
  const [chapter, setChapter] = useState<ReaderChapterResponse | null>(null)
  useEffect(() => {
    void loadSampleChapter(chapterId, options.fontFamily).then(setChapter)
  }, [chapterId])
  return (
    <div class={isAlone ? styles.alone : styles.frame} style={ReaderPalette.properties(ReaderPalette.of(options))}>
      <VarnelToastHost />
      {chapter && <Pages key={chapter.chapterId} chapter={chapter} options={options} />}
      {!wanted.has('bare') && (
        <select class={styles.chapters} value={chapterId} onChange={(event) => setChapterId(event.currentTarget.value)}>
          {sampleChapters.map((id) => (
            <option key={id}>{id}</option>
          ))}
        </select>
      )}
    </div>
  )
}

interface PagesProps {
  readonly chapter: ReaderChapterResponse
  readonly options: ReaderReadingOptions
}

function Pages({ chapter, options }: PagesProps) {
  const [index, setIndex] = useState(Number(wanted.get('page') ?? 0))
  const margin = readerMarginWidths[options.margin]
  const marks = useMemo(() => sampleMarks(chapter), [chapter])
  const selection = useMemo(() => new ReaderSelection(), [])
  const own = useMemo(() => new SampleHighlights(chapter), [chapter])
  const pages = useMemo(() => {
    const height = (isAlone ? innerHeight : 844) - 48
    const metrics: ReaderTextMetrics = {
      width: (isAlone ? innerWidth : Math.min(innerWidth - 40, 390)) - 2 * margin,
      firstPageHeight: height,
      pageHeight: height,
      baseStyle: readerTextStyle(options, chapter.locale),
      textScale: textScale.value,
      textDirection: 'ltr',
      textAlign: 'start',
      annotationOptions: { mentionDisplay: (wanted.get('notes') ?? 'bubble') as ReaderMentionDisplay },
      readingOptions: options,
      chapterEndMinHeight: measureReaderChapterEndBarHeight(textScale.value),
    }
    const { chapterId, paragraphs, inlineAnnotations: annotations, footnotes } = chapter
    const text = { chapterId, paragraphs, annotations, footnotes, heading: ReaderChapterHeading.of(chapter) }
    return ReaderPaginator.layout(text, ReaderTextMetrics.forLocale(metrics, chapter.locale), browserTextLayout)
  }, [chapter, options])
  const page = pages[Math.min(index, pages.length - 1)]!
  const turn = (by: number) => {
    selection.clearIfAny()
    setIndex(Math.max(0, Math.min(page.index + by, pages.length - 1)))
  }
  const say = (name: string) => () => VarnelToast.show(name)
  const actionsOf = (passage: ReaderTextSelection): ReaderSelectionMenuActions => ({
    comment: { onTap: passage.spans.length === 1 ? say('comment') : null },
    highlight: { onTap: () => void own.create(passage) },
    explain: { onTap: say('explanation') },
    retranslate: { onTap: null },
    note: { onTap: () => void ReaderHighlightSheet.show(own.create(passage), own.host, { focusNote: true }) },
    share: say('share'),
    correction: { onTap: say('correction') },
    report: { onTap: say('report') },
  })
  return (
    <ReaderSelectionScope selection={selection} actionsOf={actionsOf}>
      <div
        class={styles.page}
        style={{ padding: `24px ${margin}px`, overflowY: options.pageTurn === 'scroll' ? 'auto' : undefined }}
        data-pages={pages.length}
      >
        <ReaderPagedText
          page={page}
          annotations={chapter.inlineAnnotations}
          footnotes={chapter.footnotes}
          termMarks={chapter.termMarks}
          highlights={[...marks.highlights, ...own.marks.value]}
          explainMarks={marks.explains}
          onHighlightTap={({ id }) => void ReaderHighlightSheet.show(id, own.host)}
          onExplainMark={say('explanation')}
          onParagraphComments={say('comments')}
          onSourceLink={say('link')}
          onTermFeedback={say('feedback')}
        />
        {page.isChapterEnd && page.remainingHeight >= measureReaderChapterEndMarkHeight(textScale.value) && (
          <ReaderChapterEndMark spec={page.layoutSpec} />
        )}
      </div>
      {!wanted.has('bare') && (
        <nav class={styles.turns}>
          <button type="button" onClick={() => turn(-1)} data-key="previous">
            ←
          </button>
          {page.index + 1} / {pages.length}
          <button type="button" onClick={() => turn(1)} data-key="next">
            →
          </button>
        </nav>
      )}
    </ReaderSelectionScope>
  )
}
