import type { TextStyle } from '../../look/text-style'
import { type LineRoom, lineRooms } from './line-room'
import type { LaidOutText, TextLayout, TextLine } from './text-layout'
import { isInlineBox, type TextParagraph } from './text-paragraph'

/** One UTF-16 unit or box, and where it came to stand. */
interface Unit {
  readonly character: string
  readonly width: number
  readonly room: LineRoom
  line: number
  left: number
}

const unseen = /[\u00ad\u200b-\u200f\u2060\udc00-\udfff\n\r]|\p{M}/u
const ideograph = /[\u2e80-\ud7ff\uf900-\ufaff\uff00-\uff60]/
const closing = /[，。、；：！？）」』》”’]/

/**
 * Lays text out without a typeface: an ideograph is one em wide, any other letter half of one. For tests of what
 * depends on lines but not on how they are found.
 */
export const fixedAdvanceLayout: TextLayout = {
  layOut: (paragraphs) => ({ texts: paragraphs.map(layOutParagraph), release: () => {} }),
}

function layOutParagraph(paragraph: TextParagraph): LaidOutText {
  const own = roomOf(paragraph.style, paragraph.textScale)
  const units = unitsOf(paragraph, own)
  const starts = breakLines(units, paragraph.width ?? Number.POSITIVE_INFINITY)
  const endOf = (line: number) => starts[line + 1] ?? units.length
  let top = 0
  const lines = starts.slice(0, paragraph.maxLines).map((start, index): TextLine => {
    const inLine = units.slice(start, endOf(index))
    const above = Math.max(own.above, ...inLine.map(({ room }) => room.above))
    const height = above + Math.max(own.below, ...inLine.map(({ room }) => room.below))
    const last = inLine.findLast(({ character }) => character !== ' ')
    const line = {
      left: 0,
      top,
      width: last ? last.left + last.width : 0,
      height,
      baseline: top + above,
      ascent: above,
    }
    top += height
    return line
  })
  const caret = (offset: number) => {
    const unit = units[offset] ?? units.at(-1)
    const line = lines[unit?.line ?? 0]
    const left = unit ? unit.left + (offset < units.length ? 0 : unit.width) : 0
    return { left, right: left, top: line?.top ?? 0, bottom: (line?.top ?? 0) + (line?.height ?? 0) }
  }
  return {
    lines,
    height: top,
    width: Math.max(0, ...lines.map(({ width }) => width)),
    lineEnd(line) {
      const end = endOf(line)
      return line < starts.length - 1 && units[end - 1]?.character === '\n' ? end - 1 : end
    },
    lineOf: (offset) => units[Math.min(offset, units.length - 1)]?.line ?? 0,
    boxes: (start, end) =>
      units.slice(start, end).map((unit, index) => ({ ...caret(start + index), right: unit.left + unit.width })),
    caret,
    offsetAt: (x, y) => {
      const line = Math.max(
        0,
        lines.findLastIndex((candidate) => candidate.top <= y),
      )
      const next = units.findIndex((unit) => unit.line > line || (unit.line === line && unit.left + unit.width / 2 > x))
      return next < 0 ? units.length : next
    },
  }
}

function roomOf(style: TextStyle, textScale: number): LineRoom {
  const em = (style.fontSize ?? 16) * textScale
  const leading = em * (style.lineHeight ?? 1.6) - em
  return { above: 0.8 * em + leading / 2, below: 0.2 * em + leading / 2 }
}

function unitsOf(paragraph: TextParagraph, own: LineRoom): readonly Unit[] {
  const rooms = lineRooms(paragraph, own, (style) => roomOf(style, paragraph.textScale))
  return paragraph.pieces.flatMap((piece, index) => {
    const room = rooms[index]!
    if (isInlineBox(piece))
      return { character: piece.height > 0 ? '\ufffc' : '\u2060', width: piece.width, room, line: 0, left: 0 }
    const { fontSize = 16, letterSpacing = 0 } = { ...paragraph.style, ...piece.style }
    const { before = 0, after = 0 } = piece
    return piece.text.split('').map((character, at, { length }) => {
      const ems = unseen.test(character) ? 0 : ideograph.test(character) ? 1 : 0.5
      const width = ems === 0 ? 0 : (ems * fontSize + letterSpacing) * paragraph.textScale
      const beside = (at === 0 ? before : 0) + (at === length - 1 ? after : 0)
      return { character, width: width + beside, room, line: 0, left: 0 }
    })
  })
}

/** Fills each line as far as it goes, places the units, and returns where the lines start. */
function breakLines(units: readonly Unit[], width: number): readonly number[] {
  const starts: number[] = []
  let start = 0
  while (start < units.length) {
    let left = 0
    let end = start
    let lastChance = start
    for (; end < units.length; end++) {
      const unit = units[end]!
      if (end > start && mayBreak(units[end - 1]!.character, unit.character)) lastChance = end
      if (
        end > start &&
        (units[end - 1]!.character === '\n' || (left + unit.width > width && unit.character !== ' '))
      ) {
        break
      }
      unit.line = starts.length
      unit.left = left
      left += unit.width
    }
    starts.push(start)
    const isWrapped = end < units.length && units[end - 1]!.character !== '\n'
    start = isWrapped && lastChance > start ? lastChance : end
  }
  return starts
}

const mayBreak = (before: string, after: string) =>
  after !== ' ' &&
  !closing.test(after) &&
  before !== '\u2060' &&
  after !== '\u2060' &&
  (/[ \u00ad\ufffc-]/.test(before) || after === '\ufffc' || ideograph.test(before) || ideograph.test(after))
