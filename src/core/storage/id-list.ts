/** Ids stored newest first, each once. */
export type IdList = readonly string[]

const longest = 500

export const IdList = {
  fromJson: (json: unknown): IdList =>
    Array.isArray(json) ? unique(json.filter((id) => typeof id === 'string' && id !== '')) : [],

  /** The given ids first, in their order, then the others. */
  withFirst: (stored: IdList, ids: IdList): IdList =>
    unique([...ids.map((id) => id.trim()).filter((id) => id !== ''), ...stored]).slice(0, longest),

  without: (stored: IdList, id: string): IdList => stored.filter((other) => other !== id.trim()),
}

const unique = (ids: IdList): IdList => [...new Set(ids)]
