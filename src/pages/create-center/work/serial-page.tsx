import { navigator } from '../../../navigation/navigator'
import { PageController } from '../../../navigation/page-controller'
import type { PageProps } from '../../../navigation/route'
import { keyboardInset } from '../../../platform/screen'
import { VarnelCreateCenterPageText } from '../../../text/groups/create-center/create-center-text'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { useText } from '../../../text/use-text'
import { VarnelAppBar } from '../../../ui/bars/varnel-app-bar'
import { ChapterComposer } from './chapter-composer'
import { closeForOthers } from './close-for-others'
import { ComposerView } from './composer-view'
import styles from './serial-page.module.css'
import { Waiting } from './waiting'
import { WorkCore } from './work-core'

/** One of the author's works, where only its next chapters are written. */
export class SerialController extends PageController {
  readonly core: WorkCore
  readonly composer: ChapterComposer

  constructor(workId: string) {
    super()
    this.core = new WorkCore(this, workId)
    this.composer = new ChapterComposer(this.core)
    this.onClose(() => this.composer.close())
    closeForOthers(this)
    void this.core.load()
  }

  override handleBack(): boolean {
    return this.composer.handleBack()
  }
}

export function SerialPage({ controller }: PageProps<SerialController>) {
  const { core, composer } = controller
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { updateSerialTitle } = useText(VarnelCreateCenterPageText)
  // They can be read and written on, also where the work is out of reach.
  const hasWords = composer.hasWords.value
  return (
    <div class={styles.page} style={{ '--keyboard': `${keyboardInset.value}px` }}>
      <VarnelAppBar title={core.work.value?.title ?? updateSerialTitle} backLabel={text.back} />
      <main class={styles.body}>
        {!core.detail.value && (core.failure.value || !hasWords) && (
          <Waiting core={core} load={core.load} isCompact={hasWords} />
        )}
        {(core.detail.value || hasWords) && (
          <ComposerView core={core} composer={composer} onSent={() => navigator.closePageOf(controller)} />
        )}
      </main>
    </div>
  )
}
