import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { find } from '../../core/registry'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelReaderChromeText } from '../../text/groups/reader/chrome-text'
import { VarnelReaderTypographyText } from '../../text/groups/reader/typography-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { ReaderPalette } from '../look/reader-palette'
import { readerMarginWidths } from '../look/reading-options'
import { readerFontLibrary } from '../session/fonts/font-library'
import { ReaderController } from '../session/reader-controller'
import { ReaderAnnotationDrawer } from './annotation/annotation-drawer'
import { readerBottomBarHeight } from './chrome/reader-chrome'
import { ReaderPageLabel } from './page-label'
import { ReaderAppearancePanel } from './panels/appearance-panel'
import { ReaderFontOptions } from './panels/font-options'
import { ReaderPanelLayer } from './panels/panel-layer'
import { ReaderSettingsPanel } from './panels/settings-panel'
import { ReaderProgressCorner } from './progress/progress-corner'
import { ReaderBars } from './reader-bars'
import styles from './reader-page.module.css'
import { ReaderStage } from './stage/reader-stage'
import { ReaderStatusBanner } from './status-banner'
import { useReaderSurroundings } from './surroundings'
import { ReaderTrialEndOverlay } from './trial-end/trial-end-overlay'

type Props = PageProps<ReaderController>

const progressBarHeight = 48
const miniActionsHeight = 64

/** How much of the page's lower part the bars cover, in pixels: what floats over the text stands above them. */
function coveredHeight({ panels, showsPageActions, showsProgressBar }: ReaderController): number {
  if (!panels.isChromeVisible.value) return 0
  const actions = showsPageActions.value ? miniActionsHeight : 0
  return readerBottomBarHeight + (showsProgressBar.value ? progressBarHeight : 0) + actions
}

function ReaderPage({ controller }: Props) {
  const { panels, translations } = controller
  const palette = ReaderPalette.of(panels.readingOptions.value)
  useReaderSurroundings(controller, palette)
  const bars = `${coveredHeight(controller)}px`
  return (
    <div class={styles.reader} style={{ ...ReaderPalette.properties(palette), '--bars': bars }}>
      <Heading controller={controller} />
      <ReaderStage controller={controller} />
      <ReaderPageLabel controller={controller} />
      <Corner controller={controller} />
      <ReaderStatusBanner translations={translations} />
      <LinkReturn controller={controller} />
      <Panel controller={controller} />
      <ReaderTrialEndOverlay controller={controller} />
      <ReaderBars controller={controller} />
      <ReaderAnnotationDrawer controller={controller} />
    </div>
  )
}

/** Names the page to screen readers and in the tab. What is seen may begin in the middle of a chapter. */
function Heading({ controller: { core } }: Props) {
  const title = core.work.value?.title ?? core.chapter.value?.title
  return <h1 class={styles.heading}>{title}</h1>
}

/** Drawn apart, since it changes with each page. */
function Corner({ controller }: Props) {
  const { bar, core, panels } = controller
  if (!controller.hasText.value || core.directory.chapters.value.length === 0) return null
  return (
    <ReaderProgressCorner ratio={bar.ratio.value} endInset={readerMarginWidths[panels.readingOptions.value.margin]} />
  )
}

/** Back to where a link in the text was followed. */
function LinkReturn({ controller }: Props) {
  const text = useText(VarnelReaderTypographyText)
  const { core, links, panels, translations } = controller
  // Links count in the original text.
  const isOriginal = translations.isReadingOriginal.value
  if (!links.canReturn.value || !isOriginal || panels.panel.value || core.barrier.value) return null
  return (
    <div class={styles.linkReturn}>
      <VarnelButton
        label={text.returnToSourceLink}
        size="small"
        onPressed={() => void links.return()}
        data-key="reader-source-link-return"
      />
    </div>
  )
}

function Panel({ controller: { brightness, core, panels } }: Props) {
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

export default pageModule({ page: ReaderPage, controller: (args: ReaderRouteArgs) => new ReaderController(args) })
