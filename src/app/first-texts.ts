import { developerLog } from '../core/developer-log'
import { asFailure } from '../platform/failure'
import type { VarnelI18nService } from '../text/i18n-service'

const pause = 1000

/**
 * In a browser the texts come over the network. Without them the app cannot even say what is missing, so it goes on
 * trying.
 */
export async function loadFirstTexts(i18n: VarnelI18nService, tag: string): Promise<void> {
  try {
    await i18n.ensureInitialized(tag)
  } catch (thrown) {
    developerLog('StartUp', 'The texts are not there yet', asFailure(thrown))
    await new Promise((resolve) => setTimeout(resolve, pause))
    await loadFirstTexts(i18n, tag)
  }
}
