import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelReaderText } from '../../text/groups/reader/reader-text'
import { VarnelReaderTypographyText } from '../../text/groups/reader/typography-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { ReaderController } from '../session/reader-controller'
import { ReaderAnnotationDrawer } from './annotation/annotation-drawer'
import { ReaderAnnotationPanel } from './annotation/annotation-panel'
import { ReaderPageLabel } from './page-label'
import { ReaderBars } from './reader-bars'
import { ReaderCorner, ReaderFrame, ReaderLookPanel } from './reader-frame'
import styles from './reader-page.module.css'
import { ReaderStage } from './stage/reader-stage'
import { ReaderStatusBanner } from './status-banner'
import { ReaderTrialEndOverlay } from './trial-end/trial-end-overlay'

type Props = PageProps<ReaderController>

const ReaderPage = ({ controller }: Props) => (
  <ReaderFrame reader={controller}>
    <Heading controller={controller} />
    <ReaderStage controller={controller} />
    <ReaderPageLabel reader={controller} />
    <ReaderCorner reader={controller} />
    <TranslationBanner controller={controller} />
    <LinkReturn controller={controller} />
    <ReaderLookPanel reader={controller} />
    <ReaderTrialEndOverlay controller={controller} />
    <ReaderBars controller={controller} />
    <ReaderAnnotationDrawer panels={controller.panels}>
      <ReaderAnnotationPanel controller={controller} />
    </ReaderAnnotationDrawer>
  </ReaderFrame>
)

/** Names the page to screen readers and in the tab. What is seen may begin in the middle of a chapter. */
function Heading({ controller: { core } }: Props) {
  const title = core.title.value ?? core.chapter.value?.title
  return <h1 class={styles.heading}>{title}</h1>
}

/** Tells over a text how its translation fares. */
function TranslationBanner({ controller: { translations } }: Props) {
  const text = useText(VarnelReaderText)
  const status = translations.banner.value
  const isPressable = status === 'ready' || status === 'stopped'
  return (
    status && (
      <ReaderStatusBanner
        label={text.translationStatus(status)}
        onTap={isPressable ? translations.tapBanner : undefined}
      />
    )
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

export default pageModule({ page: ReaderPage, controller: (args: ReaderRouteArgs) => new ReaderController(args) })
