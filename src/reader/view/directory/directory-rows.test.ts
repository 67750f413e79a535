import { describe, expect, it } from 'vitest'
import { isDirectoryGroup, type ReaderDirectoryEntry, readerDirectoryRows } from './directory-rows'

const chapter = (number: number, title: string, groupTitle: string | null = null): ReaderDirectoryEntry => ({
  id: `${title}`,
  number,
  title,
  locale: null,
  readingMinutes: null,
  isLocked: false,
  groupTitle,
  parentId: null,
  depth: 0,
})
const inside = (parent: ReaderDirectoryEntry, title: string): ReaderDirectoryEntry => ({
  ...parent,
  id: `${parent.id}/${title}`,
  title,
  groupTitle: null,
  parentId: parent.id,
  depth: parent.depth + 1,
})

const preface = chapter(0, 'preface')
const fog = chapter(1, 'fog', 'Volume One')
const ferry = inside(fog, 'ferry')
const oar = inside(ferry, 'oar')
const bell = inside(fog, 'bell')
const harbour = chapter(2, 'harbour', 'Volume One')
const letter = chapter(0, 'letter')
const snow = chapter(12, 'snow', 'Volume One')
const thaw = chapter(13, '12 thaws', 'Volume Two')
const entries = [preface, fog, ferry, oar, bell, harbour, letter, snow, thaw]

const rows = (query: string, isAscending = true) =>
  readerDirectoryRows(entries, { query, isAscending }).map((row) =>
    isDirectoryGroup(row) ? `[${row.groupTitle} > ${row.firstId}]` : row.title,
  )

describe('the rows of a table of contents', () => {
  it('stand under their volumes, whose headings come again after a chapter outside of them', () => {
    const [one, two] = ['[Volume One > fog]', '[Volume Two > 12 thaws]']
    const rest = ['letter', '[Volume One > snow]', 'snow', two, '12 thaws']
    expect(rows('')).toEqual(['preface', one, 'fog', 'ferry', 'oar', 'bell', 'harbour', ...rest])
  })

  it('turn round by chapter, not by what lies inside one', () => {
    const last = ['[Volume Two > 12 thaws]', '12 thaws', '[Volume One > snow]', 'snow', 'letter']
    const first = ['[Volume One > fog]', 'harbour', 'fog', 'ferry', 'oar', 'bell', 'preface']
    expect(rows('', false)).toEqual([...last, ...first])
  })

  it.each([
    ['a number, also inside titles', '12', ['[Volume One > snow]', 'snow', '[Volume Two > 12 thaws]', '12 thaws']],
    ['something deep inside a chapter, with the way to it', ' OAR ', ['[Volume One > fog]', 'fog', 'ferry', 'oar']],
    ['a chapter without all that lies inside it', 'fog', ['[Volume One > fog]', 'fog']],
    ['a volume', 'volume two', ['[Volume Two > 12 thaws]', '12 thaws']],
    ['nothing', 'lighthouse', []],
  ])('are found by %s', (_, query, expected) => expect(rows(query)).toEqual(expected))
})
