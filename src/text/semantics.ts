import { find } from '../core/registry'
import { VarnelFormatText } from './format-text'
import { i18nService } from './i18n-service'
import { useText } from './use-text'

export const VarnelSemantics = {
  /** Two texts as one label for screen readers: a title and its value, a tab and its count. */
  pair(first: string, second: string): string {
    const catalog = find(i18nService).catalog.value
    const form = 'format.semanticPair'
    return catalog.maybeText(form) === null ? `${first}, ${second}` : catalog.format(form, { first, second })
  },
  /** Whatever there is to say of something, as one label. */
  list: (texts: readonly (string | false | null)[]): string =>
    texts.filter(Boolean).join(useText(VarnelFormatText).listSeparator),
}
