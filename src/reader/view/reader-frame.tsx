import type { ComponentChildren } from 'preact'
import { useRef } from 'preact/hooks'
import { find } from '../../core/registry'
import { VarnelReaderChromeText } from '../../text/groups/reader/chrome-text'
import { useText } from '../../text/use-text'
import { ReaderPalette } from '../look/reader-palette'
import { readerMarginWidths } from '../look/reading-options'
import type { BookReader } from '../session/book-reader'
import { readerFontLibrary } from '../session/fonts/font-library'
import { readerBottomBarHeight } from './chrome/reader-chrome'
import { ReaderAppearancePanel } from './panels/appearance-panel'
import { ReaderFontOptions } from './panels/font-options'
import { ReaderPanelLayer } from './panels/panel-layer'
import { type ReaderEditionSettings, ReaderSettingsPanel } from './panels/settings-panel'
import { ReaderProgressCorner } from './progress/progress-corner'
import styles from './reader-page.module.css'
import { useReaderSurroundings } from './surroundings'

interface ReaderProps {
  readonly reader: BookReader
}

const progressBarHeight = 48
const miniActionsHeight = 64

/** How much of the page's lower part the bars cover while they are there, in pixels. */
function coveredHeight({ showsPageActions, showsProgressBar }: BookReader): number {
  const actions = showsPageActions.value ? miniActionsHeight : 0
  return readerBottomBarHeight + (showsProgressBar.value ? progressBarHeight : 0) + actions
}

/** Around the text of a book and all that lies over it: the colours that the reader has chosen. */
export function ReaderFrame({ reader, children }: ReaderProps & { readonly children: ComponentChildren }) {
  const palette = ReaderPalette.of(reader.panels.readingOptions.value)
  useReaderSurroundings(reader, palette)
  const room = useRef(0)
  // A panel hides more than the bars that go for it: behind it nothing moves.
  if (!reader.panels.panel.value) room.current = coveredHeight(reader)
  const look = { ...ReaderPalette.properties(palette), '--bars-room': `${room.current}px` }
  return (
    <div class={styles.reader} style={look} data-bars={reader.panels.isChromeVisible.value}>
      {children}
    </div>
  )
}

/** How much of the book is read. Drawn apart, since it changes with each page. */
export function ReaderCorner({ reader }: ReaderProps) {
  const { bar, core, panels } = reader
  // Before the first page nobody knows where the reader will be.
  if (!core.pages.location.value?.page || core.directory.chapters.value.length === 0) return null
  return (
    <ReaderProgressCorner ratio={bar.ratio.value} endInset={readerMarginWidths[panels.readingOptions.value.margin]} />
  )
}

/** The panels in which the reader chooses how the text looks. */
export function ReaderLookPanel({ reader, editions }: ReaderProps & { readonly editions?: ReaderEditionSettings }) {
  const { brightness, core, panels } = reader
  const text = useText(VarnelReaderChromeText)
  const panel = panels.panel.value
  const options = panels.readingOptions.value
  if (panel !== 'settings' && panel !== 'appearance') return null
  return (
    <ReaderPanelLayer label={text[panel]} onDismiss={panels.close}>
      {panel === 'settings' ? (
        <ReaderSettingsPanel
          options={options}
          onChanged={panels.setReadingOptions}
          section={panels.section.value}
          onSection={panels.showSection}
          editions={editions}
          fonts={
            <ReaderFontOptions
              options={options}
              onChanged={panels.setReadingOptions}
              locale={core.chapter.value?.locale ?? null}
              library={find(readerFontLibrary)}
            />
          }
        />
      ) : (
        <ReaderAppearancePanel
          options={options}
          onChanged={panels.setReadingOptions}
          brightness={brightness.value.value}
          onBrightness={(wanted) => void brightness.set(wanted)}
        />
      )}
    </ReaderPanelLayer>
  )
}
