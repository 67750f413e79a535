import { PageController } from '../../../navigation/page-controller'
import { pageModule } from '../../../navigation/route'
import type { VarnelTextCatalog } from '../../../text/text-catalog'
import { useText } from '../../../text/use-text'
import type { VarnelIconName } from '../../../ui/icons/varnel-icon'
import { VarnelEmptyState } from '../../../ui/states/varnel-empty-state'
import styles from './empty-tab.module.css'

interface EmptyTab<Texts> {
  readonly icon: VarnelIconName
  readonly texts: new (catalog: VarnelTextCatalog) => Texts
  readonly message: (text: Texts) => string
}

/** A tab that has nothing to show yet. */
export function emptyTab<Texts>({ icon, texts, message }: EmptyTab<Texts>) {
  const EmptyTabPage = () => (
    <div class={styles.tab}>
      <VarnelEmptyState icon={icon} message={message(useText(texts))} />
    </div>
  )
  return pageModule({ page: EmptyTabPage, controller: () => new PageController() })
}
