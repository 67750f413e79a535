import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { type PageProps, pageModule } from '../../navigation/route'
import { ReaderPalette } from '../look/reader-palette'
import { ReaderController } from '../session/reader-controller'
import styles from './reader-page.module.css'
import { ReaderStage } from './stage/reader-stage'
import { ReaderStatusBanner } from './status-banner'

function ReaderPage({ controller }: PageProps<ReaderController>) {
  const palette = ReaderPalette.of(controller.panels.readingOptions.value)
  return (
    <div class={styles.reader} style={ReaderPalette.properties(palette)}>
      <ReaderStage controller={controller} />
      <ReaderStatusBanner translations={controller.translations} bottomInset={0} />
    </div>
  )
}

export default pageModule({ page: ReaderPage, controller: (args: ReaderRouteArgs) => new ReaderController(args) })
