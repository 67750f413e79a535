export interface MarkdownRun {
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
