import type { TextStyle } from '../../look/text-style'
import type { LineRoom } from './line-room'
import { MeasureMemo } from './measure-memo'
import { measuringHost } from './measuring-host'
import { paragraphCss } from './text-css'

export interface FontRoom extends LineRoom {
  /** From the top of the box that the browser reports for letters to their baseline. */
  readonly ascent: number
}

const known = new MeasureMemo<FontRoom>(256)

/** The room that a line of text in a style takes on its own, whichever letters it has. */
export function fontRoom(style: TextStyle, textScale: number): FontRoom {
  const { fontSize, lineHeight, fontFamily, fontWeight, italic, locale } = style
  const key = [fontSize, lineHeight, fontFamily, fontWeight, italic, locale, textScale].join()
  const found = known.get(key)
  if (found) return found
  const room = measure({ fontSize, lineHeight, fontFamily, fontWeight, italic }, locale, textScale)
  known.set(key, room)
  return room
}

function measure(style: TextStyle, locale: string | undefined, textScale: number): FontRoom {
  const line = document.createElement('div')
  const letter = document.createElement('span')
  const baseline = document.createElement('span')
  const layout = { pieces: [], direction: 'ltr', align: 'start', width: null, textScale } as const
  line.setAttribute('style', paragraphCss({ ...layout, style }))
  if (locale !== undefined) line.lang = locale
  letter.append('x')
  baseline.setAttribute('style', 'display:inline-block')
  line.append(letter, baseline)
  measuringHost().append(line)
  const { top, bottom } = line.getBoundingClientRect()
  const y = baseline.getBoundingClientRect().bottom
  const room = { above: y - top, below: bottom - y, ascent: y - letter.getBoundingClientRect().top }
  line.remove()
  return room
}
