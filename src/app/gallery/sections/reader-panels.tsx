/*
 * Renders the reader's controls and its stages without a real book. Buttons open the directory
 * with made-up chapters, and then each colour theme gets a row with a small working reader page
 * and two stages, one waiting and one with a message. The reader page holds its own options, open
 * panel and progress, and passes them down with their setters, so its controls act on each other.
 * Actions that would leave the sample only show a toast.
 */
import type { ComponentChildren } from 'preact'
import { useState } from 'preact/hooks'
import { chapterDisplayNumbers, type ReaderWorkChapter } from '../../../api/works/reader-work'
import { find } from '../../../core/registry'
import { ReaderPalette } from '../../../reader/look/reader-palette'
import { ReaderColorTheme, ReaderReadingOptions } from '../../../reader/look/reading-options'
import type { ReaderPanel, ReaderSettingsSection } from '../../../reader/session/reader-panels'
import { ReaderChrome } from '../../../reader/view/chrome/reader-chrome'
import { showReaderDirectory } from '../../../reader/view/directory/directory-panel'
import { ReaderAppearancePanel } from '../../../reader/view/panels/appearance-panel'
import { ReaderFontOptions } from '../../../reader/view/panels/font-options'
import { ReaderPanelLayer } from '../../../reader/view/panels/panel-layer'
import { ReaderSettingsPanel } from '../../../reader/view/panels/settings-panel'
import { ReaderProgressBar } from '../../../reader/view/progress/progress-bar'
import { ReaderProgressCorner } from '../../../reader/view/progress/progress-corner'
import { ReaderEmptyStage } from '../../../reader/view/stage/empty-stage'
import { ReaderMessage } from '../../../reader/view/stage/reader-message'
import { ReaderTranslationWaitStage } from '../../../reader/view/stage/translation-wait-stage'
import { i18nService } from '../../../text/i18n-service'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import { sampleFonts } from '../reader-fonts'
import { type Sample, useSample } from '../sample'
import { Row } from '../specimen'
import styles from './reader-panels.module.css'

// ?only=reader-panels&colorTheme=night opens all of it in one of the reader's palettes.
const wantedTheme = new URLSearchParams(location.search).get('colorTheme') as ReaderColorTheme | null
/**
 * A wanted theme is used as written, so it must be one of ReaderColorTheme's values. Without one,
 * or with an empty one, all themes are drawn.
 */
const themes = wantedTheme ? [wantedTheme] : Object.values(ReaderColorTheme)

export default function ReaderPanels() {
  return (
    <>
      <Directory />
      {themes.map((colorTheme) => (
        <Row key={colorTheme} name={colorTheme}>
          <SampleReaderPage colorTheme={colorTheme} />
          <SampleStage colorTheme={colorTheme}>
            <Waiting />
          </SampleStage>
          <SampleStage colorTheme={colorTheme}>
            <Failed />
          </SampleStage>
        </Row>
      ))}
    </>
  )
}

/**
 * A reader page whose state lives here and not in its parts, so the chrome, the progress bar and
 * the panels stay in step.
 */
function SampleReaderPage({ colorTheme }: { readonly colorTheme: ReaderColorTheme }) {
  const { title, sentence, words } = useSample()
  // The theme only sets the starting value. After that the options belong to this page, and the
  // panels may change them, theme included.
  const [options, setOptions] = useState(ReaderReadingOptions.with(ReaderReadingOptions.defaults, { colorTheme }))
  // Holds one panel at most. Choosing the open one again closes it. Only settings and appearance
  // have a layer here; the other two just become the active panel.
  const [panel, setPanel] = useState<ReaderPanel | null>(null)
  const locale = find(i18nService).localeTag.value
  // Kept outside the settings panel, so it outlasts the panel being closed.
  const [section, setSection] = useState<ReaderSettingsSection>('root')
  // As on a phone; a browser can't set it.
  const [brightness, setBrightness] = useState(colorTheme === 'sage' ? null : 0.6)
  // Turned by a tap on the text and by the chrome's own toggle; going back sets it to hidden.
  const [isVisible, setIsVisible] = useState(true)
  // The single source for the place in the book: the chapter index is derived from it, and each
  // way of moving writes to it.
  const [ratio, setRatio] = useState(0.24)
  // The ratio before the last jump, or null when there is nothing to return to. The return handler
  // exists only while this is set.
  const [before, setBefore] = useState<number | null>(null)
  // Chapter 0 carries the book's title; the others go round the sample words, so the list may be
  // shorter than the count.
  const chapterAt = (index: number) => ({
    displayNumber: index,
    title: index === 0 ? title : `${words[index % words.length]}`,
    direction: undefined,
  })
  const count = 12
  // A ratio of 0.24 gives floor(2.88), chapter 2. A ratio of 1 would give 12, one past the end,
  // and is held at 11.
  const index = Math.min(Math.floor(ratio * count), count - 1)
  // Remembers the old ratio before moving. A second jump overwrites it, so returning leads back
  // one jump only. Stepping to the previous or next chapter doesn't touch it.
  const jump = (to: number) => {
    setBefore(ratio)
    setRatio(to)
  }
  // The palette is set on the outermost element from the current options, so a change in either
  // panel recolours the whole page. Stepping forward ends at chapter 8, the same limit that
  // dragging has.
  return (
    <div class={styles.reader} style={ReaderPalette.properties(ReaderPalette.of(options))}>
      <button type="button" class={styles.text} onClick={() => setIsVisible(!isVisible)}>
        {sentence.repeat(12)}
      </button>
      <ReaderProgressCorner ratio={ratio} endInset={20} />
      <ReaderChrome
        visible={isVisible}
        onToggle={() => setIsVisible(!isVisible)}
        title={title}
        subtitle={sentence}
        activePanel={panel}
        onBack={() => setIsVisible(false)}
        onLanguage={() => VarnelToast.show(title)}
        onShare={() => VarnelToast.show(title)}
        panels={['directory', 'annotation', 'settings', 'appearance']}
        onPanelSelected={(chosen) => setPanel(chosen === panel ? null : chosen)}
        progressBar={
          <ReaderProgressBar
            chapterCount={count}
            chapterAt={chapterAt}
            currentChapterIndex={index}
            progressRatio={ratio}
            maxDraggableChapterIndex={8}
            boundaryKind="untranslated"
            onJump={jump}
            onPreviousChapter={index > 0 ? () => setRatio((index - 1) / count) : undefined}
            onNextChapter={index < 8 ? () => setRatio((index + 1) / count) : undefined}
            onReturn={
              before === null
                ? undefined
                : () => {
                    // Clearing the remembered ratio afterwards takes the return handler away
                    // again.
                    setRatio(before)
                    setBefore(null)
                  }
            }
          />
        }
      />
      {(panel === 'settings' || panel === 'appearance') && (
        <ReaderPanelLayer label={panel} onDismiss={() => setPanel(null)}>
          {panel === 'settings' ? (
            <ReaderSettingsPanel
              options={options}
              onChanged={setOptions}
              section={section}
              onSection={setSection}
              fonts={
                <ReaderFontOptions options={options} onChanged={setOptions} locale={locale} library={sampleFonts} />
              }
            />
          ) : (
            <ReaderAppearancePanel
              options={options}
              onChanged={setOptions}
              brightness={brightness}
              onBrightness={setBrightness}
            />
          )}
        </ReaderPanelLayer>
      )}
    </div>
  )
}

interface SampleStageProps {
  readonly colorTheme: ReaderColorTheme
  readonly children: ComponentChildren
}

/** What stands in the place of a text; its sides turn pages. */
function SampleStage({ colorTheme, children }: SampleStageProps) {
  const { words } = useSample()
  // The first three words name the taps: left, middle and right in the order given here. The
  // defaults keep them strings when there are fewer words.
  const [previous = '', tapped = '', next = ''] = words
  // Derived on each draw and not kept in state, as nothing on a stage changes the options.
  const options = ReaderReadingOptions.with(ReaderReadingOptions.defaults, { colorTheme })
  return (
    <div class={styles.stage} style={ReaderPalette.properties(ReaderPalette.of(options))}>
      <ReaderEmptyStage
        onToggleChrome={() => VarnelToast.show(tapped)}
        turns={{ onPreviousPage: () => VarnelToast.show(previous), onNextPage: () => VarnelToast.show(next) }}
        direction={VarnelTypographyState.locale.value.direction}
      >
        {children}
      </ReaderEmptyStage>
    </div>
  )
}

function Waiting() {
  const { label, short, person } = useSample()
  // Both buttons show the same toast, whatever their own label says.
  const press = () => VarnelToast.show(label)
  return (
    <ReaderTranslationWaitStage
      languageLabel={person}
      action={{ label, onPress: press }}
      secondary={{ label: short, onPress: press }}
    />
  )
}

function Failed() {
  const { label, sentence } = useSample()
  return <ReaderMessage message={sentence} action={{ label, onPress: () => VarnelToast.show(label) }} />
}

/**
 * Varies the chapters by index, so that each special case turns up at a known place. Chapter 0 is
 * a preface without a group, 2 has sub-items, 3 and 10 have the long title, 4 and 9 lack reading
 * minutes, and those from 21 on are locked. Groups hold 40: chapters 1 to 40 are in group 1, and
 * 41 begins group 2. A count of 0 gives an empty list.
 */
const sampleChapters = (count: number, { title, sentence, words }: Sample): ReaderWorkChapter[] =>
  Array.from({ length: count }, (_, index) => ({
    chapterId: `c${index}`,
    chapterNo: index,
    title: index % 7 === 3 ? sentence : `${words[index % words.length]} ${index}`,
    sourceVersion: 1,
    projectionStatus: null,
    readingMinutes: index % 5 === 4 ? null : 4 + (index % 9),
    role: index === 0 ? 'preface' : 'body',
    locked: index > 20,
    bodyReady: true,
    groupTitle: index === 0 ? null : `${title} ${Math.ceil(index / 40)}`,
    locale: null,
    subItems:
      index === 2
        ? words.map((label, place) => ({ label, paragraphIndex: place, sourceOffset: null, kind: null, children: [] }))
        : [],
  }))

/**
 * Opens the directory at four lengths. Five chapters already cover the preface, sub-items, the
 * long title and missing minutes; fifty add locked chapters and a second group.
 */
function Directory() {
  const sample = useSample()
  const open = (count: number, cover: string | null = null) => {
    const chapters = sampleChapters(count, sample)
    // The current chapter is the middle one: c2 of 5, which has the sub-items, and c2500 of 5000.
    // With no chapters it is c0, which the list doesn't hold.
    return showReaderDirectory({
      chapters,
      displayNumbers: chapterDisplayNumbers(chapters),
      currentChapterId: `c${Math.floor(count / 2)}`,
      title: sample.title,
      coverUrl: cover,
      showsPrintedPages: false,
      onOpenWork: () => VarnelToast.show(sample.title),
      onSelectChapter: (id) => VarnelToast.show(id),
      onSelectSpot: ({ paragraphIndex }) => VarnelToast.show(`§${paragraphIndex}`),
      // Resolves to a function; the toast comes only when that function is called.
      onSearchWork: async () => () => VarnelToast.show(sample.short),
    })
  }
  return (
    <Row name="table of contents">
      {[0, 5, 50, 5000].map((count) => (
        <VarnelButton
          key={count}
          label={`${count}`}
          variant="neutral"
          data-key={`directory-${count}`}
          onPressed={() => void open(count)}
        />
      ))}
    </Row>
  )
}
