// A chapter shows a picture by a line of its own: `![](varnel-epub:…)`, with the digest of the picture's bytes.

const reference = /!\[[^[\]\n]*\]\(varnel-epub:([0-9a-f]{64})\)/g

/** A text with the place of the caret, or of what is selected in it. */
export interface EditedText {
  readonly text: string
  readonly start: number
  readonly end: number
}

/** What has to stand between a text and a paragraph of its own that comes behind it. */
const gapAfter = (before: string) => {
  if (before === '' || before.endsWith('\n\n')) return ''
  return before.endsWith('\n') ? '\n' : '\n\n'
}

const gapBefore = (after: string) => {
  if (after.startsWith('\n\n')) return ''
  return after.startsWith('\n') ? '\n' : '\n\n'
}

export const ChapterIllustrations = {
  /** The pictures that a text shows, each once, in the order in which they come. */
  digestsIn: (markdown: string): readonly string[] => [
    ...new Set([...markdown.matchAll(reference)].map(([, digest]) => digest!)),
  ],

  /** The digest that the server names a picture by; null when it names none. */
  digestOf: (target: string | null): string | null => /^varnel-epub:([0-9a-f]{64})$/.exec(target ?? '')?.[1] ?? null,

  /** Words and references by turns, beginning with words. */
  parted: (markdown: string): readonly string[] => markdown.split(/(!\[[^[\]\n]*\]\(varnel-epub:[0-9a-f]{64}\))/),

  withoutAll: (markdown: string): string => markdown.replace(reference, ''),

  /** Puts a picture in the place of what is selected, as a paragraph of its own, with the caret behind it. */
  insert({ text, start, end }: EditedText, digest: string): EditedText {
    const before = text.slice(0, start)
    const after = text.slice(Math.max(start, end))
    const head = `${before}${gapAfter(before)}![](varnel-epub:${digest})${gapBefore(after)}`
    return { text: head + after, start: head.length, end: head.length }
  },

  /** Takes a picture out wherever it stands, and one of the empty lines that set it apart. */
  without(markdown: string, digest: string): string {
    const kept: string[] = []
    let hasJustGone = false
    for (const line of markdown.split('\n')) {
      const rest = line.replace(reference, (whole, found) => (found === digest ? '' : whole))
      const isGone = rest !== line && rest.trim() === ''
      const isGapLeft = rest === line && hasJustGone && line.trim() === ''
      if (!isGone && !isGapLeft) kept.push(rest)
      if (isGone) hasJustGone = true
      else if (rest === line) hasJustGone = false
    }
    if (hasJustGone && kept.at(-1)?.trim() === '') kept.pop()
    return kept.join('\n')
  },
}
