/** What a chapter's text is made of. Every line that is neither list nor quote is a paragraph. */
export type MarkdownBlock =
  | { readonly kind: 'rule' }
  | { readonly kind: 'heading'; readonly level: number; readonly text: string }
  | { readonly kind: 'quote'; readonly lines: readonly string[] }
  | { readonly kind: 'list'; readonly ordered: boolean; readonly start: number; readonly items: readonly string[] }
  | { readonly kind: 'image'; readonly alt: string; readonly url: string; readonly sourceLine: string }
  | { readonly kind: 'paragraph'; readonly text: string }

const rule = /^(?:-{3,}|\*{3,}|_{3,})$/
// A dot takes every character here: a line may hold separators that count as blanks too, and trying each of a hundred
// thousand blanks as the last one would take seconds.
const heading = /^(#{1,6})\s+(.*)$/s
const quote = /^>\s?(.*)$/s
const bullet = /^[-*+]\s+(.*)$/s
const ordered = /^(\d{1,9})[.)]\s+(.*)$/s
const image = /^!\[([^[\]]*)\]\(([^()\s]+)\)$/

function lineBlock(line: string): MarkdownBlock {
  if (rule.test(line)) return { kind: 'rule' }
  const title = heading.exec(line)
  if (title) return { kind: 'heading', level: title[1]!.length, text: title[2]!.trim() }
  const picture = image.exec(line)
  if (picture) return { kind: 'image', alt: picture[1]!, url: picture[2]!, sourceLine: line }
  return { kind: 'paragraph', text: line }
}

export function parseMarkdown(source: string): readonly MarkdownBlock[] {
  const lines = source.split('\n').map((line) => line.trim())
  const blocks: MarkdownBlock[] = []
  let next = 0

  const takeWhile = (pattern: RegExp) => {
    const texts: string[] = []
    for (;;) {
      const text = pattern.exec(lines[next] ?? '')?.at(-1)
      if (text === undefined) return texts
      texts.push(text.trim())
      next++
    }
  }

  while (next < lines.length) {
    const line = lines[next]!
    const number = ordered.exec(line)?.[1]
    if (number) blocks.push({ kind: 'list', ordered: true, start: Number(number), items: takeWhile(ordered) })
    else if (bullet.test(line)) blocks.push({ kind: 'list', ordered: false, start: 1, items: takeWhile(bullet) })
    else if (quote.test(line)) blocks.push({ kind: 'quote', lines: takeWhile(quote) })
    else {
      if (line) blocks.push(lineBlock(line))
      next++
    }
  }
  return blocks
}

const keptSources = 8
const parsed = new Map<string, readonly MarkdownBlock[]>()

/** Parses a source once for as long as it is among the last few that were shown. */
export function markdownBlocks(source: string): readonly MarkdownBlock[] {
  const blocks = parsed.get(source) ?? parseMarkdown(source)
  parsed.delete(source)
  parsed.set(source, blocks)
  if (parsed.size > keptSources) parsed.delete(parsed.keys().next().value!)
  return blocks
}

interface MarkdownRun {
  readonly style: 'plain' | 'bold' | 'emphasis' | 'code'
  readonly text: string
}

const marks = /\*\*(.+?)\*\*|\*(.+?)\*|`([^`]+)`/g

/** Marks inside a marked run are not read: they show as they were written. */
export function markdownRuns(text: string): readonly MarkdownRun[] {
  const runs: MarkdownRun[] = []
  let end = 0
  const plainUpTo = (start: number) => {
    if (start > end) runs.push({ style: 'plain', text: text.slice(end, start) })
  }
  for (const match of text.matchAll(marks)) {
    const [whole, bold, emphasis, code] = match
    plainUpTo(match.index)
    if (bold !== undefined) runs.push({ style: 'bold', text: bold })
    else if (emphasis !== undefined) runs.push({ style: 'emphasis', text: emphasis })
    else runs.push({ style: 'code', text: code! })
    end = match.index + whole.length
  }
  plainUpTo(text.length)
  return runs
}
