/** Chance that falls the same way for the same word: a cover stays itself each time it is drawn. */
export class Chance {
  private state: number

  constructor(word: string) {
    this.state = 2166136261
    for (const letter of word) this.state = Math.imul(this.state ^ (letter.codePointAt(0) ?? 0), 16777619)
    for (let i = 0; i < 4; i++) this.next()
  }

  /** From 0 to just below 1. */
  next(): number {
    this.state = (this.state + 0x6d2b79f5) | 0
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }

  between(low: number, high: number): number {
    return low + (high - low) * this.next()
  }

  whole(low: number, high: number): number {
    return Math.floor(this.between(low, high + 1))
  }

  is(likelihood: number): boolean {
    return this.next() < likelihood
  }

  pick<Choice>(choices: readonly [Choice, ...Choice[]]): Choice {
    return choices[Math.floor(this.next() * choices.length)] ?? choices[0]
  }
}
