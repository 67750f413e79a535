import { PageController } from '../../../navigation/page-controller'
import { pageModule } from '../../../navigation/route'
import type { VarnelTextCatalog } from '../../../text/text-catalog'
import { useText } from '../../../text/use-text'
import type { SceneDrawingName } from '../../../ui/drawings/scene-drawing'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import styles from './empty-tab.module.css'

interface EmptyTab<Texts> {
  readonly drawing: SceneDrawingName
  readonly texts: new (catalog: VarnelTextCatalog) => Texts
  readonly message: (text: Texts) => string
}

/** A tab that has nothing to show yet. */
export function emptyTab<Texts>({ drawing, texts, message }: EmptyTab<Texts>) {
  const EmptyTabPage = () => (
    <div class={styles.tab}>
      <VarnelPageState drawing={drawing} title={message(useText(texts))} />
    </div>
  )
  return pageModule({ page: EmptyTabPage, controller: () => new PageController() })
}
