import type { Context } from 'hono'
import { type Words, worded } from '../words'
import { dataOf, once } from './files'

type Names = Readonly<Record<string, Words>>

export const axes = ['form', 'content', 'domain'] as const
export type Axis = (typeof axes)[number]

/** The categories of the catalogue, and the tags of each axis. */
export const taxonomy = once(() => dataOf<Readonly<Record<'categories' | Axis, Names>>>('taxonomy.yaml')!)

export interface Label {
  readonly key: string
  readonly label: string
}

export const labelled = (c: Context, names: Names, keys: readonly string[]): readonly Label[] =>
  keys.map((key) => ({ key, label: names[key] ? worded(c, names[key]) : key }))
