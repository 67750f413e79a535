import { type BookTagAxis, bookTagKeys } from '../../core/book-tags'
import type { Json } from '../../core/json'

/** Which tags are chosen: one form, several contents, and domains only for books of knowledge. */
export interface BookTagSelection {
  readonly formKey: string | null
  readonly contentKeys: readonly string[]
  readonly domainKeys: readonly string[]
}

type Selection = BookTagSelection

const none: Selection = { formKey: null, contentKeys: [], domainKeys: [] }

const known = (axis: BookTagAxis, value: unknown, most: number): readonly string[] => {
  const keys: readonly string[] = bookTagKeys[axis]
  const texts = Array.isArray(value) ? value.filter((key) => typeof key === 'string' && keys.includes(key)) : []
  return [...new Set<string>(texts)].slice(0, most)
}

const withDomains = (selection: Selection): Selection =>
  BookTagSelection.allowsDomain(selection) ? selection : { ...selection, domainKeys: [] }

/** A key that is in goes out; a new one comes last, if there is room. */
const toggled = (keys: readonly string[], key: string, limit = Number.POSITIVE_INFINITY) => {
  if (keys.includes(key)) return keys.filter((other) => other !== key)
  return keys.length < limit ? [...keys, key] : keys
}

const sameKeys = (a: readonly string[], b: readonly string[]) =>
  a.length === b.length && a.every((key) => b.includes(key))

export const BookTagSelection = {
  none,

  fromJson: (map: Json): Selection =>
    withDomains({
      formKey: known('form', [map.form_key], 1)[0] ?? null,
      contentKeys: known('content', map.content_keys, 3),
      domainKeys: known('domain', map.domain_keys, 5),
    }),

  toJson: ({ formKey, contentKeys, domainKeys }: Selection) => ({
    form_key: formKey,
    content_keys: contentKeys,
    domain_keys: domainKeys,
  }),

  toQuery: ({ formKey, contentKeys, domainKeys }: Selection) => ({
    form_key: formKey,
    content_keys: contentKeys.join(','),
    domain_keys: domainKeys.join(','),
  }),

  /** For statistics: "novel|mystery,crime". */
  asOneText: (selection: Selection): string =>
    Object.values(BookTagSelection.toQuery(selection)).filter(Boolean).join('|'),

  keysOf: (selection: Selection, axis: BookTagAxis): readonly string[] => {
    if (axis === 'form') return selection.formKey === null ? [] : [selection.formKey]
    return axis === 'content' ? selection.contentKeys : selection.domainKeys
  },

  contains: (selection: Selection, axis: BookTagAxis, key: string): boolean =>
    BookTagSelection.keysOf(selection, axis).includes(key),

  count: ({ formKey, contentKeys, domainKeys }: Selection): number =>
    Number(formKey !== null) + contentKeys.length + domainKeys.length,

  isEmpty: (selection: Selection): boolean => BookTagSelection.count(selection) === 0,

  allowsDomain: ({ contentKeys }: Selection): boolean => contentKeys.includes('knowledge'),

  /** The same selection when there is no room for another key. */
  toggle(selection: Selection, axis: BookTagAxis, key: string, limit?: number): Selection {
    if (axis === 'form') return { ...selection, formKey: selection.formKey === key ? null : key }
    if (axis === 'domain') return { ...selection, domainKeys: toggled(selection.domainKeys, key, limit) }
    return withDomains({ ...selection, contentKeys: toggled(selection.contentKeys, key, limit) })
  },

  clear(selection: Selection, axis: BookTagAxis): Selection {
    if (axis === 'form') return { ...selection, formKey: null }
    return axis === 'domain' ? { ...selection, domainKeys: [] } : { ...none, formKey: selection.formKey }
  },

  equals: (a: Selection, b: Selection): boolean =>
    a.formKey === b.formKey && sameKeys(a.contentKeys, b.contentKeys) && sameKeys(a.domainKeys, b.domainKeys),

  isCompleteForPublish: (selection: Selection): boolean => {
    const { formKey, contentKeys, domainKeys } = selection
    const hasDomainsRightly = domainKeys.length === 0 || BookTagSelection.allowsDomain(selection)
    return (
      formKey !== null &&
      contentKeys.length >= 1 &&
      contentKeys.length <= 3 &&
      domainKeys.length <= 5 &&
      hasDomainsRightly
    )
  },
}
