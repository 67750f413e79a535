import { type BookTagAxis, bookTagKeys } from '../../core/book-tags'
import { isJsonObject, type Json } from '../../core/json'
import { flag, type ModelOf, model } from '../../core/model'
import { invalidResponse } from '../../net/backend-api-error'

/** A category or tag that a work can be given, with its name in the answer's language. */
export interface AuthorCatalogItem {
  readonly key: string
  readonly displayName: string
}

const isWritten = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

/** Null where one is missing its name, or comes twice: nobody could tell what the author has chosen. */
function itemsIn(value: unknown): readonly AuthorCatalogItem[] | null {
  if (!Array.isArray(value)) return null
  const items = value.flatMap((item) => {
    const { key, display_name } = isJsonObject(item) ? item : ({} as Json)
    return isWritten(key) && isWritten(display_name) ? { key, displayName: display_name } : []
  })
  const isSound = items.length === value.length && new Set(items.map(({ key }) => key)).size === items.length
  return isSound ? items : null
}

const items = (key: string) => (map: Json) => {
  const found = itemsIn(map[key])
  if (!found) throw invalidResponse()
  return found
}

/** Whether the server knows every book tag that an author can choose here. */
function hasBookTags({ book_tags: axes }: Json): boolean {
  if (!Array.isArray(axes)) return false
  const known = new Map<string, ReadonlySet<string>>()
  for (const entry of axes) {
    const { axis, items } = isJsonObject(entry) ? entry : ({} as Json)
    const found = itemsIn(items)
    if (typeof axis !== 'string' || known.has(axis) || !found) return false
    known.set(axis, new Set(found.map(({ key }) => key)))
  }
  return (Object.keys(bookTagKeys) as readonly BookTagAxis[]).every((axis) =>
    bookTagKeys[axis].every((key) => known.get(axis)?.has(key)),
  )
}

/** By what a new work can be sorted, and in which ways it may be published. */
export const AuthorCatalog = model({
  categories: items('categories'),
  tags: items('tags'),
  hasBookTags,
  bookCoinPublishingEnabled: flag('book_coin_publishing_enabled'),
  attributedPublishingEnabled: flag('attributed_publishing_enabled'),
  wholeBookImportEnabled: flag('whole_book_import_enabled'),
})
export interface AuthorCatalog extends ModelOf<typeof AuthorCatalog> {}
