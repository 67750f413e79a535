import { find } from '../core/registry'
import { i18nService } from './i18n-service'
import type { VarnelTextCatalog } from './text-catalog'

type Group<Texts> = new (catalog: VarnelTextCatalog) => Texts

/** For each catalogue its groups, made once: every row of a list asks for some at every drawing. */
const groups = new WeakMap<VarnelTextCatalog, Map<Group<unknown>, unknown>>()

function textsIn<Texts>(catalog: VarnelTextCatalog, group: Group<Texts>): Texts {
  const made = groups.get(catalog) ?? new Map<Group<unknown>, unknown>()
  groups.set(catalog, made)
  if (!made.has(group)) made.set(group, new group(catalog))
  return made.get(group) as Texts
}

/** The texts of a group, for components: a switch of the language rewrites what they show. */
export const useText = <Texts>(group: Group<Texts>): Texts => textsIn(find(i18nService).catalog.value, group)

/** For what is said once, at one moment: a toast, a shared text, a failure. */
export const textNow = <Texts>(group: Group<Texts>): Texts => textsIn(find(i18nService).catalog.peek(), group)
