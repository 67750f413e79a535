import { dataOf, once } from './files'

type Names = Readonly<Record<string, readonly [chinese: string, english: string]>>

export const axes = ['form', 'content', 'domain'] as const
export type Axis = (typeof axes)[number]

/** The categories of the catalogue, and the tags of each axis. */
export const taxonomy = once(() => dataOf<Readonly<Record<'categories' | Axis, Names>>>('taxonomy.yaml')!)

export interface Label {
  readonly key: string
  readonly label: string
}

export const labelled = (names: Names, keys: readonly string[], isChinese: boolean): readonly Label[] =>
  keys.map((key) => ({ key, label: names[key]?.[isChinese ? 0 : 1] ?? key }))
