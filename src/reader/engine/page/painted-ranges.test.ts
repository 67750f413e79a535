/*
 * Checks which mark wins where several lie on the same words, first for painting and then for a
 * tap. Small builders make marks from bare offsets, `painted` turns the resulting ranges into
 * short strings, and the last table asks `tappedMark` with every kind tappable unless a row says
 * otherwise. The two rankings differ: a highlight is painted along with a line below it, but a tap
 * has to choose one of them.
 */
import { expect, it } from 'vitest'
import { ReaderFootnote, ReaderInlineAnnotation, ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import type { ReaderExplainRecord } from '../../../api/reader/explain-record'
import { ReaderHighlightMark } from '../values/highlight-mark'
import { readerPaintedRanges } from './painted-ranges'
import type { ReaderSliceMark } from './slice-marks'
import { type TappableKinds, tappedMark } from './tapped-mark'

const on = (start: number, end: number) => ({ start, end })
const highlight = (start: number, end: number, hasNote = false, id = 'h1'): ReaderSliceMark => ({
  ...on(start, end),
  kind: 'highlight',
  mark: { ...ReaderHighlightMark.searchFocus(0, start, end), id, hasNote },
})
/**
 * Of the record only `mine` is filled in, as painting and tapping read nothing else of it.
 */
const explain = (start: number, end: number, mine: boolean): ReaderSliceMark => ({
  ...on(start, end),
  kind: 'explain',
  mark: { chapterId: 'c', paragraphIndex: 0, ...on(start, end), record: { mine } as ReaderExplainRecord },
})
const term = (start: number, end: number): ReaderSliceMark => ({
  ...on(start, end),
  kind: 'term',
  mark: ReaderTermMark({}),
})
const mention = (start: number, end: number): ReaderSliceMark => ({
  ...on(start, end),
  kind: 'mention',
  annotation: ReaderInlineAnnotation({}),
})
const footnote = (start: number, end: number): ReaderSliceMark => ({
  ...on(start, end),
  kind: 'footnote',
  footnote: ReaderFootnote({}),
})

const painted = (...marks: readonly ReaderSliceMark[]) =>
  readerPaintedRanges(marks).map(({ start, end, paint }) => `${paint} ${start}-${end}`)

it('paints one line below a word, the reader’s own explanation before all others', () => {
  // The cuts are 0, 6, 10, 12, 14 and 20. The own explanation wins on 6-10, 10-12 and 12-14, and
  // these three pieces come out joined.
  expect(painted(explain(0, 10, false), explain(6, 14, true), term(12, 20))).toEqual([
    'publicExplain 0-6',
    'ownExplain 6-14',
    'term 14-20',
  ])
})

it('joins marks of one kind that touch', () => {
  expect(painted(term(0, 4), term(4, 9), term(11, 12))).toEqual(['term 0-9', 'term 11-12'])
})

it('leaves no line but its own below a highlight with a note, unless a note on the text lies there', () => {
  expect(painted(highlight(0, 10), term(2, 4))).toEqual(['fill 0-10', 'term 2-4'])
  expect(painted(highlight(0, 10, true), term(2, 4))).toEqual(['fill 0-10', 'note 0-10'])
  // The fill stays one range although the mention is added between its two halves, since joining
  // looks for the last range of the same paint and hue.
  expect(painted(highlight(0, 10, true), mention(0, 4))).toEqual(['fill 0-10', 'mention 0-4', 'note 4-10'])
})

it('draws nothing below the call mark of a footnote', () => {
  // On 3-4 the footnote ends the choice of a line before the term is considered.
  expect(painted(footnote(3, 4), term(0, 4))).toEqual(['term 0-3'])
})

const all: TappableKinds = { highlights: true, explains: true, mentions: true, links: true }

it.each<[string, readonly ReaderSliceMark[], Partial<TappableKinds>, string | undefined]>([
  ['a highlight before the footnote in it', [footnote(3, 4), highlight(0, 9)], {}, 'highlight'],
  ['what lies below the hit of a search', [term(3, 4), highlight(0, 9, false, '_search_focus')], {}, 'term'],
  ['an own explanation before a term, a public one after it', [explain(0, 9, false), term(0, 9)], {}, 'term'],
  ['nothing where notes stand in the text already', [mention(0, 9)], { mentions: false }, undefined],
])('answers a tap with %s', (_, under, kinds, expected) => {
  expect(tappedMark(under, { ...all, ...kinds })?.kind).toBe(expected)
})
