import { measuringHost } from '../../../ui/layout/measuring-host'
import type { TextStyle } from '../../look/text-style'
import type { LineRoom } from './line-room'
import { MeasureMemo } from './measure-memo'
import { paragraphCss } from './text-css'
import { isInlineBox, type TextParagraph } from './text-paragraph'

export interface FontRoom extends LineRoom {
  /** From the top of the box that the browser reports for letters to their baseline. */
  readonly ascent: number
}

/** It tells how high a line is. */
const sampleText = 'x'

interface Sample {
  readonly style: TextStyle
  readonly line: HTMLElement
  readonly letter: HTMLElement
  readonly baseline: HTMLElement
}

const known = new MeasureMemo<FontRoom>(256)
/** Samples that are laid out with the texts that will ask for their room. */
const waiting = new Map<string, Sample>()

const keyOf = ({ fontSize, lineHeight, fontFamily, fontWeight, italic, locale }: TextStyle, textScale: number) =>
  [fontSize, lineHeight, fontFamily, fontWeight, italic, locale, textScale].join()

/** The room that a line of text in a style takes on its own, whichever letters it has. */
export function fontRoom(style: TextStyle, textScale: number): FontRoom {
  const key = keyOf(style, textScale)
  const found = known.get(key, sampleText, style)
  if (found) return found
  if (waiting.get(key)?.line.isConnected) return readSamples().get(key)!
  const { line } = addSample(key, style, textScale)
  measuringHost().append(line)
  const rooms = readSamples()
  line.remove()
  return rooms.get(key)!
}

/**
 * Lines of one letter in each style of some paragraphs whose room isn't known yet. Laid out together with these, they cost
 * the browser next to nothing; one after the other, each would have it begin anew.
 */
export function fontSamples(paragraphs: readonly TextParagraph[]): readonly HTMLElement[] {
  for (const [key, { line }] of waiting) if (!line.isConnected) waiting.delete(key)
  const samples: HTMLElement[] = []
  const add = (style: TextStyle, textScale: number) => {
    const key = keyOf(style, textScale)
    if (!waiting.has(key) && !known.get(key, sampleText, style)) samples.push(addSample(key, style, textScale).line)
  }
  for (const { pieces, style, textScale } of paragraphs) {
    add(style, textScale)
    for (const piece of pieces) if (!isInlineBox(piece) && piece.style) add({ ...style, ...piece.style }, textScale)
  }
  return samples
}

function addSample(key: string, style: TextStyle, textScale: number): Sample {
  const { fontSize, lineHeight, fontFamily, fontWeight, italic, locale } = style
  const line = document.createElement('div')
  const letter = document.createElement('span')
  const baseline = document.createElement('span')
  const layout = { pieces: [], direction: 'ltr', align: 'start', width: null, textScale } as const
  const css = paragraphCss({ ...layout, style: { fontSize, lineHeight, fontFamily, fontWeight, italic } })
  // Out of the flow, so that all stand at the same place: Firefox measures a trace differently further down.
  line.setAttribute('style', `position:absolute;${css}`)
  if (locale !== undefined) line.lang = locale
  letter.append(sampleText)
  baseline.setAttribute('style', 'display:inline-block')
  line.append(letter, baseline)
  const sample = { style, line, letter, baseline }
  waiting.set(key, sample)
  return sample
}

/** All at once, while nothing changes. */
function readSamples(): ReadonlyMap<string, FontRoom> {
  const laidOut = [...waiting].filter(([, { line }]) => line.isConnected)
  const rooms = new Map(laidOut.map(([key, sample]) => [key, roomOf(sample)]))
  for (const [key, { style }] of laidOut) known.set(key, sampleText, style, rooms.get(key)!)
  waiting.clear()
  return rooms
}

function roomOf({ line, letter, baseline }: Sample): FontRoom {
  const { top, bottom } = line.getBoundingClientRect()
  const y = baseline.getBoundingClientRect().bottom
  return { above: y - top, below: bottom - y, ascent: y - letter.getBoundingClientRect().top }
}
