/** A text as it was set once; null where it was removed. Of two, the one with the higher count is newer. */
export interface TextVersion {
  readonly text: string | null
  readonly count: number
}

/**
 * Texts that a table has yet to take. A page that goes may lose what it has just given to a table, but nothing that
 * stands in `localStorage`, where all tabs see it at once and build on it.
 *
 * Only a killed browser may bring back what had long gone from there. The counts tell it from what is new: all tabs raise
 * them together, and the table keeps them with its texts.
 */
export class TextsUnderWay {
  private readonly prefix: string
  private readonly counter: string

  constructor(
    table: string,
    /** Of what can be had again only removals matter, and what is under way once nobody sees the page any more. */
    private readonly isOfCache = false,
  ) {
    this.prefix = `${table}/`
    this.counter = `${table}#`
  }

  keys(): readonly string[] {
    const places = attempt((storage) => Object.keys(storage)) ?? []
    return places.filter((place) => place.startsWith(this.prefix)).map((place) => place.slice(this.prefix.length))
  }

  /** Calls back when another tab puts a text. */
  watch(changed: (key: string, version: TextVersion) => void): void {
    addEventListener('storage', ({ key, newValue }) => {
      if (newValue && key?.startsWith(this.prefix)) changed(key.slice(this.prefix.length), versionOf(newValue))
    })
  }

  /** A count above all that the table or another tab knows. */
  countOn(known: number): number {
    const count = Math.max(known, Number(attempt((storage) => storage.getItem(this.counter)) ?? 0)) + 1
    attempt((storage) => storage.setItem(this.counter, `${count}`))
    return count
  }

  find(key: string): TextVersion | null {
    const entry = attempt((storage) => storage.getItem(this.prefix + key))
    return entry ? versionOf(entry) : null
  }

  put(key: string, { text, count }: TextVersion): void {
    attempt((storage) => {
      // Where there is no room for the new one, the old one must not pass for the newest.
      storage.removeItem(this.prefix + key)
      if (this.isOfCache && text !== null && !document.hidden) return
      storage.setItem(this.prefix + key, `${count}${text === null ? '-' : `=${text}`}`)
    })
  }

  /** The table has the text with this count, and with it all that came before. */
  arrived(key: string, count: number): void {
    if ((this.find(key)?.count ?? Number.POSITIVE_INFINITY) <= count) {
      attempt((storage) => storage.removeItem(this.prefix + key))
    }
  }
}

function versionOf(entry: string): TextVersion {
  const [count = ''] = /^\d+/.exec(entry) ?? []
  return { text: entry[count.length] === '=' ? entry.slice(count.length + 1) : null, count: Number(count) }
}

/** Some browsers refuse it, and none has much room. Then a text is as safe as its table. */
export function attempt<T>(work: (storage: Storage) => T): T | undefined {
  try {
    return work(localStorage)
  } catch {
    return undefined
  }
}
