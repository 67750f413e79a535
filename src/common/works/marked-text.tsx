import styles from './marked-text.module.css'

interface MarkedTextProps {
  readonly text: string
  /** What the reader looked for, as one term. */
  readonly query: string
}

/** A text in which every place that was looked for stands out. */
export function MarkedText({ text, query }: MarkedTextProps) {
  const pieces = piecesOf(text, query)
  return pieces.map((piece, place) =>
    place % 2 === 0 ? (
      piece
    ) : (
      <mark key={place} class={styles.found}>
        {piece}
      </mark>
    ),
  )
}

/** The text cut at what was looked for: every other piece, from the second on, is a place of it. */
export function piecesOf(text: string, query: string): readonly string[] {
  const [wanted, lower] = [query.trim().toLowerCase(), text.toLowerCase()]
  // Some letters, such as İ, are longer in lower case: then places in one text say nothing of the other.
  if (wanted === '' || lower.length !== text.length) return [text]
  const pieces: string[] = []
  let end = 0
  for (let start = lower.indexOf(wanted); start >= 0; start = lower.indexOf(wanted, end)) {
    pieces.push(text.slice(end, start), text.slice(start, start + wanted.length))
    end = start + wanted.length
  }
  return [...pieces, text.slice(end)]
}
