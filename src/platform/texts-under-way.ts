/**
 * Texts that a table has yet to take. A page that goes may lose what it has just given to a table, but nothing that
 * stands in `localStorage`. All tabs put a key in the same place, so what is found there is the newest.
 *
 * Only a killed browser may bring back what had long gone from there. So each text carries its time, and the table
 * learns with every write up to when it has them all.
 */
export class TextsUnderWay {
  /** The table has all texts that were put before this time. */
  arrivedBefore = 0
  private readonly prefix: string

  constructor(table: string) {
    this.prefix = `${table}/`
  }

  keys(): readonly string[] {
    const places = attempt((storage) => Object.keys(storage)) ?? []
    return places.filter((place) => place.startsWith(this.prefix)).map((place) => place.slice(this.prefix.length))
  }

  /** Calls back when another tab puts a text, or its table has it. */
  watch(changed: (key: string) => void): void {
    addEventListener('storage', ({ key }) => {
      if (key?.startsWith(this.prefix)) changed(key.slice(this.prefix.length))
    })
  }

  put(key: string, text: string | null): void {
    attempt((storage) => {
      const now = Date.now()
      if (this.keys().every((other) => other === key)) this.arrivedBefore = now
      // Where there is no room for the new one, the old one must not pass for the newest.
      storage.removeItem(this.prefix + key)
      storage.setItem(this.prefix + key, `${now}${entryOf(text)}`)
    })
  }

  /** The text on its way, else the one that the table has. */
  newest(key: string, stored: string | null): string | null {
    const entry = this.entryAt(key)
    return entry === null ? stored : entry === removed ? null : entry.slice(1)
  }

  /** The table has it. A newer one may be on its way by now. */
  arrived(key: string, text: string | null): void {
    if (this.entryAt(key) === entryOf(text)) this.drop(key)
  }

  /** Takes what the table says at the start, and drops what has come back. */
  dropArrived(before: unknown): void {
    this.arrivedBefore = Number(before ?? 0)
    for (const key of this.keys()) if (this.timeOf(key) < this.arrivedBefore) this.drop(key)
  }

  private read = (key: string) => attempt((storage) => storage.getItem(this.prefix + key)) ?? null

  private timeOf = (key: string) => Number.parseInt(this.read(key) ?? '', 10)

  private entryAt = (key: string) => this.read(key)?.replace(/^\d+/, '') ?? null

  private drop = (key: string) => attempt((storage) => storage.removeItem(this.prefix + key))
}

const removed = '-'
const entryOf = (text: string | null) => (text === null ? removed : `=${text}`)

/** Some browsers refuse it, and none has much room. Then a text is as safe as its table. */
function attempt<T>(work: (storage: Storage) => T): T | undefined {
  try {
    return work(localStorage)
  } catch {
    return undefined
  }
}
