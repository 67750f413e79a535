import type { VarnelTextCatalog } from './text-catalog'
import type { TextKind, WantedText } from './text-kinds'

type Declaration = Readonly<Record<string, TextKind<unknown>>>

type Members<D extends Declaration> = {
  readonly [Name in keyof D]: D[Name] extends TextKind<infer Read> ? Read : never
}

/** A class of texts that stand together on screen, made over the catalogue of the moment. */
export interface TextGroup<D extends Declaration = Declaration> {
  new (catalog: VarnelTextCatalog): Members<D> & { readonly catalog: VarnelTextCatalog }
  readonly path: string
  /** What a complete catalogue holds for this group. */
  readonly wanted: readonly WantedText[]
}

/** What a group says in words of its own. Bound to it, since pages take single texts out: `const { name } = useText(…)`. */
const methodsOf = (group: object) =>
  Object.entries(Object.getOwnPropertyDescriptors(group)).filter(
    ([name, { value }]) => name !== 'constructor' && typeof value === 'function',
  )

/** Declares a group once, as data: its members, their types and what the catalogues must hold follow. */
export function texts<const D extends Declaration>(path: string, declaration: D): TextGroup<D> {
  const members: PropertyDescriptorMap = {}
  class Group {
    static readonly path = path
    constructor(readonly catalog: VarnelTextCatalog) {
      // Its own, not its prototype's: pages hand on groups with some texts exchanged, `{ ...text, loadFailed }`.
      Object.defineProperties(this, members)
      for (const [name, { value: method }] of methodsOf(new.target.prototype)) {
        Object.defineProperty(this, name, { enumerable: true, value: method.bind(this) })
      }
    }

    static get wanted() {
      return Object.entries(declaration).flatMap(([name, kind]) => kind.wanted(`${path}.${kind.path ?? name}`))
    }
  }
  for (const [name, kind] of Object.entries(declaration)) {
    const key = `${path}.${kind.path ?? name}`
    members[name] = {
      enumerable: true,
      get(this: Group) {
        return kind.read(this.catalog, key)
      },
    }
  }
  return Group as unknown as TextGroup<D>
}
