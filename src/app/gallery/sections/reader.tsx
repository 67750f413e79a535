/*
 * Runs the reading engine on sample chapters. An effect loads the chosen chapter into one
 * ReaderPages, moves to the wanted page once the chapter is laid out, and then adds its neighbours
 * on both sides. The body gets its pages and callbacks from that same object, and its marks and
 * menus from lookups built once for it. The address sets the starting chapter, page and reading
 * options; the controls change the chapter and options afterwards.
 */
import { useCallback, useEffect, useMemo, useState } from 'preact/hooks'
import { ReaderBody } from '../../../reader/engine/body/reader-body'
import { ReaderHighlightSheet } from '../../../reader/engine/highlights/highlight-sheet'
import { loadSampleChapter, sampleChapters } from '../../../reader/engine/page/sample-chapters'
import type { ReaderSelectionMenuActions } from '../../../reader/engine/selection/menu-actions'
import type { ReaderTextSelection } from '../../../reader/engine/selection/text-selection'
import { ReaderChapterSequence } from '../../../reader/engine/values/chapter-sequence'
import type { ReaderExplainMark } from '../../../reader/engine/values/explain-mark'
import type { ReaderHighlightMark } from '../../../reader/engine/values/highlight-mark'
import type { ReaderMentionDisplay } from '../../../reader/look/annotation-options'
import { ReaderPalette } from '../../../reader/look/reader-palette'
import { ReaderReadingOptions } from '../../../reader/look/reading-options'
import { isLaidOut } from '../../../reader/session/chapter-layout'
import { ReaderPages } from '../../../reader/session/reader-pages'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import { longSample, sampleMarks } from '../reader-chapter'
import { ReaderControls } from '../reader-controls'
import { SampleHighlights } from '../reader-highlights'
import styles from './reader.module.css'

// ?only=reader&chapter=type-museum-1&page=3&colorTheme=night&fontSize=20 opens one page as it is wanted; with &long its
// chapter has 100,000 characters.
const wanted = new URLSearchParams(location.search)
const isAlone = wanted.get('only') === 'reader'
const annotationOptions = { mentionDisplay: (wanted.get('notes') ?? 'bubble') as ReaderMentionDisplay }

/**
 * Goes through the options' own names, so other parameters are ignored. An option that is a string
 * by default takes the text as it is, such as night; others are parsed as JSON, so fontSize=20
 * becomes the number 20. Text that isn't JSON throws there.
 */
const fromAddress = (options: ReaderReadingOptions): ReaderReadingOptions =>
  Object.fromEntries(
    Object.entries(options).map(([name, value]) => {
      const text = wanted.get(name)
      return [name, text === null ? value : typeof value === 'string' ? text : JSON.parse(text)]
    }),
  ) as unknown as ReaderReadingOptions

/**
 * Returns a handler, so the toast comes on the tap and not when the handler is made.
 */
const say = (name: string) => () => VarnelToast.show(name)

/** What the body is given once and for all: it draws again only what reads a signal that changed. */
function lookupsOf(reader: ReaderPages) {
  // One entry for each chapter, made on first use. SampleHighlights must stay the same object, or
  // highlights created since would be lost.
  const marks = new Map<string, { readonly explains: readonly ReaderExplainMark[]; readonly own: SampleHighlights }>()
  // The id must belong to a chapter the reader holds now; for any other this throws.
  const chapterOf = (id: string) => reader.chapters.value.find((slice) => slice.chapterId === id)!.item
  const marksOf = (id: string) => {
    const chapter = chapterOf(id)
    if (!marks.has(id)) {
      const { highlights, explains } = sampleMarks(chapter)
      marks.set(id, { explains, own: new SampleHighlights(chapter, highlights) })
    }
    return marks.get(id)!
  }
  const selectionActions = (passage: ReaderTextSelection): ReaderSelectionMenuActions => {
    // The same highlights the body draws from, so one created from the menu joins the chapter's
    // marks. The note action creates the highlight first, as the sheet is opened on what create
    // returns.
    const { own } = marksOf(passage.chapterId)
    return {
      comment: { onTap: passage.spans.length === 1 ? say('comment') : null },
      highlight: { onTap: () => void own.create(passage) },
      explain: { onTap: say('explanation') },
      retranslate: { onTap: null },
      note: { onTap: () => void ReaderHighlightSheet.show(own.create(passage), own.host, { focusNote: true }) },
      share: say('share'),
      correction: { onTap: say('correction') },
      report: { onTap: say('report') },
    }
  }
  return {
    selectionActions,
    annotationsFor: (id: string) => chapterOf(id).inlineAnnotations,
    footnotesFor: (id: string) => chapterOf(id).footnotes,
    termMarksFor: (id: string) => chapterOf(id).termMarks,
    // Reads a signal, so what draws these marks is drawn again when they change. The explanations
    // below are a plain list.
    highlightMarksFor: (id: string) => marksOf(id).own.marks.value,
    explainMarksFor: (id: string) => marksOf(id).explains,
    // Only the mark's id is used here, so its chapter is taken from the present location.
    onHighlightTap: ({ id }: ReaderHighlightMark) =>
      void ReaderHighlightSheet.show(id, marksOf(reader.location.value!.slice.chapterId).own.host),
    onExplainMark: say('explanation'),
    onParagraphComments: say('comments'),
    onSourceLink: say('link'),
    onTermFeedback: say('feedback'),
  }
}

/** Pages have numbers once all of a chapter is laid out. */
function showWantedPage({ location, pager, changePage }: ReaderPages) {
  // Counts from 0 within the chapter: page=3 is what the controls show as 4. Without the parameter
  // it is the first page.
  const page = Number(wanted.get('page') ?? 0)
  // A subscription calls back at once, before stop has been assigned. That is one more reason why
  // stop is used only in the microtask.
  const stop = location.subscribe((present) => {
    if (!present || !isLaidOut(present.slice.item, present.slice.pages)) return
    // Only afterwards: the subscription would run again for what changes here.
    queueMicrotask(() => {
      stop()
      // Other chapters may have come before this one.
      const index = pager.index.peek() + page - location.peek()!.localIndex
      // With the pager at 12 and a local index of 2, the chapter starts at 10, so page 3 is index
      // 13. Pager and reader are both given this index.
      pager.jumpTo(index)
      changePage(index)
    })
  })
}

/** A reader in miniature: the sample chapters one after the other, from the chosen one on. */
export default function Reader() {
  // Made once for the life of the component. The lookups and turns below close over it, so they
  // may be made once as well.
  const reader = useMemo(() => new ReaderPages(), [])
  const lookups = useMemo(() => lookupsOf(reader), [])
  const turns = useMemo(() => ({ next: () => void reader.turn(1), previous: () => void reader.turn(-1) }), [])
  const [chapterId, setChapterId] = useState(wanted.get('chapter') ?? sampleChapters[0]!)
  // The address is read only on the first draw; later changes come from the controls.
  const [options, setOptions] = useState(() => fromAddress(ReaderReadingOptions.defaults))
  const [hasControls, setHasControls] = useState(false)
  // Works from the previous value, so the callback can stay the same without growing stale.
  const toggleControls = useCallback(() => setHasControls((isShown) => !isShown), [])

  useEffect(() => {
    const open = async () => {
      const load = (id: string) => loadSampleChapter(id, options.fontFamily)
      const chapter = await load(chapterId)
      // The chosen chapter is opened before its neighbours are loaded, so it needn't wait for
      // them.
      reader.open(wanted.has('long') ? longSample(chapter) : chapter, { spot: 'start' })
      showWantedPage(reader)
      const place = sampleChapters.indexOf(chapterId)
      const [next, previous] = [sampleChapters[place + 1], sampleChapters[place - 1]]
      if (next) reader.add(await load(next), 'behind')
      // This puts pages ahead of the open chapter, which is why the wanted page is reckoned from
      // the current index and not from 0. The first chapter has none to add.
      if (previous) reader.add(await load(previous), 'before')
    }
    void open()
  }, [chapterId])

  const location = reader.location.value
  // Counts the present chapter alone and is 0 until one is open, which leaves data-pages off. The
  // body instead gets the length of all chapters together, at least 1.
  const pageCount = location?.slice.pages.length ?? 0
  return (
    <div
      class={isAlone ? styles.alone : styles.frame}
      style={ReaderPalette.properties(ReaderPalette.of(options))}
      data-pages={pageCount || undefined}
    >
      <ReaderBody
        {...lookups}
        pager={reader.pager}
        selection={reader.selection}
        pageCount={Math.max(1, ReaderChapterSequence.length(reader.chapters.value))}
        pageAt={reader.pageAt}
        readingOptions={options}
        annotationOptions={annotationOptions}
        readingDirection={VarnelTypographyLocale.directionOfTag(location?.slice.item.locale ?? null)}
        reservesChapterEndBar
        scrollJump={reader.scrollJump.value}
        onMetrics={reader.updateMetrics}
        onPageChanged={reader.changePage}
        onPreviousPage={turns.previous}
        onNextPage={turns.next}
        onToggleChrome={toggleControls}
        onScrollAnchor={reader.scrollTo}
      />
      {hasControls && (
        <ReaderControls
          chapterId={chapterId}
          options={options}
          place={`${(location?.localIndex ?? 0) + 1} / ${pageCount}`}
          onChapter={setChapterId}
          onOptions={setOptions}
        />
      )}
    </div>
  )
}
