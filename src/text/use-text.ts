import { find } from '../core/registry'
import { i18nService } from './i18n-service'
import type { VarnelTextCatalog } from './text-catalog'

type Group<Texts> = new (catalog: VarnelTextCatalog) => Texts

/** The texts of a group, for components: a switch of the language rewrites what they show. */
export const useText = <Texts>(group: Group<Texts>): Texts => new group(find(i18nService).catalog.value)

/** For what is said once, at one moment: a toast, a shared text, a failure. */
export const textNow = <Texts>(group: Group<Texts>): Texts => new group(find(i18nService).catalog.peek())
