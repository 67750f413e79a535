import type { Signal } from '@preact/signals'
import { reportError } from '../core/error-capture'
import { isOutdated } from '../platform/newer-version'
import type { PageModule } from './route'

export interface PageTrouble {
  /**
   * unreachable: the page's code could not be fetched; outdated: it is gone, since there is a newer version; mistake: the page
   * failed itself
   */
  readonly reason: 'unreachable' | 'outdated' | 'mistake'
  readonly retry: () => void
}

/** Fetches a page's code and hands it on. Whatever keeps the page away stands in `trouble`, with a way to try again. */
export async function bringPage<Args>(
  trouble: Signal<PageTrouble | null>,
  load: () => Promise<{ readonly default: PageModule<Args> }>,
  mount: (module: PageModule<Args>) => void,
): Promise<void> {
  let reason: PageTrouble['reason'] = 'unreachable'
  trouble.value = null
  try {
    const { default: module } = await load()
    reason = 'mistake'
    mount(module)
  } catch (thrown) {
    reportError('framework', thrown)
    if (reason === 'unreachable' && (await isOutdated())) reason = 'outdated'
    trouble.value = { reason, retry: () => void bringPage(trouble, load, mount) }
  }
}
