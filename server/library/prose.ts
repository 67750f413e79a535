import { block, type Mark, type Paragraph } from './paragraph'

export interface Prose {
  readonly title: string
  readonly paragraphs: readonly Paragraph[]
}

/** A chapter as it is written down: `# title`, then paragraphs with an empty line between them. */
export function readProse(file: string): Prose {
  const [first = '', ...rest] = file.trim().split(/\r?\n/)
  const parts = rest.join('\n').split(/\n\s*\n/)
  const bodies = parts.map((part) => part.trim().replace(/\s*\n\s*/g, ' ')).filter((body) => body !== '')
  return { title: titleIn(first), paragraphs: bodies.map(paragraph) }
}

export const titleIn = (firstLine: string): string => firstLine.replace(/^#\s*/, '').trim()

function paragraph(written: string): Paragraph {
  if (written === '***') return block('section_break', '')
  const marks: Mark[] = []
  let body = ''
  for (const part of written.split(/(\*\*[^*]+\*\*|\*[^*]+\*)/)) {
    const [, stars, words] = /^(\*{1,2})([^*]+)\1$/.exec(part) ?? []
    if (stars && words) {
      const kind = stars.length === 1 ? 'italic' : 'bold'
      marks.push({ list: 'inline_styles', words, at: body.length, fields: { kind } })
    }
    body += words ?? part
  }
  return { body, marks, comment_count: 0 }
}
