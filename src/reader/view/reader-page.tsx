import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { type PageProps, pageModule } from '../../navigation/route'
import { backendMessageOr } from '../../net/backend-api-error'
import { VarnelReaderText } from '../../text/groups/reader/reader-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { ReaderPalette } from '../look/reader-palette'
import { ReaderController } from '../session/reader-controller'
import styles from './reader-page.module.css'
import { ReaderTextStage } from './reader-text-stage'

type Props = PageProps<ReaderController>

function ReaderPage({ controller }: Props) {
  const palette = ReaderPalette.of(controller.panels.readingOptions.value)
  const hasText = !controller.core.failure.value
  return (
    <div class={styles.reader} style={ReaderPalette.properties(palette)}>
      {hasText ? <ReaderTextStage controller={controller} /> : <Trouble controller={controller} />}
    </div>
  )
}

function Trouble({ controller }: Props) {
  const text = useText(VarnelReaderText)
  return (
    <div class={styles.message} role="status">
      <p>{backendMessageOr(controller.core.failure.value, text.loadFailed)}</p>
      <VarnelButton
        label={text.retry}
        variant="bordered"
        size="small"
        onPressed={() => void controller.opening.reopen()}
      />
    </div>
  )
}

export default pageModule({ page: ReaderPage, controller: (args: ReaderRouteArgs) => new ReaderController(args) })
