import { posix } from 'node:path'
import querystring from 'node:querystring'
import type { Picture } from './book-file'
import { readMarkup } from './markup'

interface Call {
  /** The page and the place of the note in it. */
  readonly target: string
  readonly paragraph_index: number
  readonly marker: string
  readonly start_offset: number
  readonly end_offset: number
}

export interface Page {
  readonly title: string
  readonly paragraphs: readonly string[]
  readonly calls: readonly Call[]
  /** By page and place. */
  readonly notes: ReadonlyMap<string, string>
  readonly isBoilerplate: boolean
}

const skipped = ['head', 'script', 'style', 'rt', 'rp']
/** What ends a paragraph. All else stands in one, also formulas. */
const blocks = new Set(
  (
    'html body address article aside blockquote caption center dd div dl dt fieldset figcaption figure footer form ' +
    'h1 h2 h3 h4 h5 h6 header hr image img li main nav ol p pre section svg table tr ul'
  ).split(' '),
)
/** What parts the cells of a table, and the terms of a formula. */
const gaps: Readonly<Record<string, string>> = { td: ' | ', th: ' | ', mtd: ' ', mtr: ' ' }
const boilerplate = /\b(cover|titlepage|halftitlepage|toc|copyright-page|imprint|landmarks|loi|lot)\b/

const isCall = ({ type = '', role = '', class: name = '' }: Readonly<Record<string, string>>) =>
  `${type} ${role}`.includes('noteref') || /\b(footnote-reference|noteref)\b/.test(name)
/** Leads from a note back into the text. */
const isWayBack = ({ type = '', role = '' }: Readonly<Record<string, string>>) => `${type} ${role}`.includes('backlink')
const isNote = ({ type = '', role = '' }: Readonly<Record<string, string>>) =>
  /\b(foot|end|rear)?note\b/.test(type) || /doc-(foot|end)note\b/.test(role)

/** One page of an EPUB as plain paragraphs. Its notes stand apart, and only their call marks in the text. */
export function readPage(path: string, xml: string, pictureAt: (path: string) => Picture | null): Page {
  const folder = posix.dirname(path)
  const paragraphs: string[] = []
  const calls: Call[] = []
  const notes = new Map<string, string>()
  const open: { readonly name: string; readonly noteId: string | null; readonly isSkipped: boolean }[] = []
  let [text, title, heading, isBoilerplate] = ['', '', null as string | null, false]
  let pending: Omit<Call, 'paragraph_index'>[] = []
  let call: { readonly target: string; readonly start: number } | null = null

  const noteId = () => open.findLast((it) => it.noteId)?.noteId ?? null
  const endParagraph = () => {
    const body = text.trimEnd()
    const note = noteId()
    if (note && body) notes.set(note, [notes.get(note), body].filter(Boolean).join('\n'))
    else if (body) {
      calls.push(...pending.map((it) => ({ ...it, paragraph_index: paragraphs.length })))
      paragraphs.push(body)
    }
    text = ''
    pending = []
  }
  const add = (more: string) => {
    const isKept = open.some(({ name }) => name === 'pre')
    // An empty line would end the paragraph.
    const tidied = isKept ? more.replace(/\n\s*\n/g, '\n') : more.replace(/[ \t\r\n]+/g, ' ')
    text += text === '' || /[ \n]$/.test(text) ? tidied.trimStart() : tidied
    if (heading !== null) heading += tidied
  }

  for (const piece of readMarkup(xml)) {
    const isHidden = open.some(({ isSkipped }) => isSkipped)
    if ('text' in piece) {
      if (!isHidden) add(piece.text)
    } else if ('open' in piece) {
      const { open: name, attributes, isEmpty } = piece
      if (!isHidden && blocks.has(name)) endParagraph()
      if (!isHidden && text && gaps[name]) text = `${text.trimEnd()}${gaps[name]}`
      if (name === 'br') text = `${text.trimEnd()}\n`
      if (/^h[1-6]$/.test(name) && title === '') heading = ''
      if (name === 'img' || name === 'image') {
        const picture = pictureAt(posix.join(folder, querystring.unescape(attributes.src ?? attributes.href ?? '')))
        const alt = (attributes.alt ?? '').replace(/[[\]\r\n]/g, ' ').trim()
        if (picture) paragraphs.push(`![${alt}](varnel-epub:${picture.sha256})`)
      }
      if (name === 'a' && isCall(attributes)) {
        const [page = '', place = ''] = (attributes.href ?? '').split('#')
        call = {
          target: `${page ? posix.join(folder, querystring.unescape(page)) : path}#${place}`,
          start: text.length,
        }
      }
      if (['body', 'section'].includes(name)) isBoilerplate ||= boilerplate.test(attributes.type ?? '')
      const id = isNote(attributes) && attributes.id ? `${path}#${attributes.id}` : null
      if (!isEmpty) open.push({ name, noteId: id, isSkipped: skipped.includes(name) || isWayBack(attributes) })
    } else {
      const { close: name } = piece
      if (name === 'a' && call) {
        const marker = text.slice(call.start).trim()
        const start = text.indexOf(marker, call.start)
        if (marker)
          pending.push({ target: call.target, marker, start_offset: start, end_offset: start + marker.length })
        call = null
      }
      if (/^h[1-6]$/.test(name) && heading !== null) {
        // Readers see it above the text.
        title = heading.trim()
        heading = null
        text = ''
      }
      if (blocks.has(name)) endParagraph()
      const last = open.findLastIndex((it) => it.name === name)
      if (last >= 0) open.length = last
    }
  }
  endParagraph()
  return { title, paragraphs, calls, notes, isBoilerplate }
}
