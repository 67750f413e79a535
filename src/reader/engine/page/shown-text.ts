import { BrowserText } from '../layout/browser-text'
import { buildParagraph } from '../layout/paragraph-markup'
import { isInlineBox, type TextParagraph } from '../layout/text-paragraph'
import { makeSelectable } from '../selection/selectable-text'
import type { ReaderWarichuBox } from '../typography/warichu'
import type { ReaderTextSlice } from '../values/text-page'
import { markButtons } from './mark-buttons'
import { type MarkLayers, markLayers } from './mark-layers'
import { readerPaintedRanges } from './painted-ranges'
import styles from './shown-text.module.css'
import type { ReaderSliceMark } from './slice-marks'
import { type TappableKinds, tappedMark } from './tapped-mark'

const shownTexts = new WeakMap<Element, ReaderShownText>()

/** The text within which an element lies. */
export function readerShownTextAround(element: Element): ReaderShownText | null {
  const host = element.closest(`.${styles.host}`)
  return (host && shownTexts.get(host)) ?? null
}

/** Lines of a paragraph on the screen, with what is painted under and over them. */
export class ReaderShownText {
  readonly host = document.createElement('div')
  readonly text: BrowserText
  private currentMarks: readonly ReaderSliceMark[] = []
  private look = ''
  private layers: MarkLayers = { under: [], over: [] }
  private tappable: readonly ReaderSliceMark[] = []
  private buttons: readonly Element[] = []

  constructor(
    readonly slice: ReaderTextSlice,
    readonly paragraph: TextParagraph,
  ) {
    this.text = new BrowserText(paragraph)
    this.host.className = styles.host!
    this.host.append(this.text.element)
    shownTexts.set(this.host, this)
    makeSelectable({ laidOut: this.text, content: slice.text, slice })
    nameRuns(this.text, slice)
    for (const [index, box] of paragraph.pieces.filter(isInlineBox).entries()) {
      if ('warichu' in box) {
        this.text.boxElements[index]!.append(buildParagraph((box as ReaderWarichuBox).warichu).element)
      }
    }
  }

  get marks(): readonly ReaderSliceMark[] {
    return this.currentMarks
  }

  /** The mark that a key, or a screen reader, chose. */
  markOf(button: Element): ReaderSliceMark | null {
    return this.tappable[this.buttons.indexOf(button)] ?? null
  }

  /** Finds out where marks lie, and returns what paints them; null when they look as before. */
  prepare(marks: readonly ReaderSliceMark[], kinds: TappableKinds): (() => void) | null {
    this.currentMarks = marks
    const ranges = readerPaintedRanges(marks)
    this.tappable = marks.filter((mark) => tappedMark([mark], kinds)).sort((a, b) => a.start - b.start)
    const look = JSON.stringify([ranges, this.tappable.map(({ kind, start, end }) => [kind, start, end])])
    if (look === this.look) return null
    this.look = look
    const layers = markLayers(this, ranges)
    const buttons = markButtons(this, this.tappable)
    return () => {
      for (const old of [...this.layers.under, ...this.layers.over, ...this.buttons]) old.remove()
      this.host.prepend(...layers.under)
      this.host.append(...layers.over, ...buttons)
      this.layers = layers
      this.buttons = buttons
    }
  }
}

/** Tells screen readers what the look of some words tells the eye: that they are stressed. */
function nameRuns(text: BrowserText, { inlineStyles }: ReaderTextSlice) {
  const stressed = inlineStyles.filter(({ kind }) => kind === 'emphasis')
  if (stressed.length === 0) return
  for (const run of text.element.children) {
    const start = run.firstChild && text.offsetOf(run.firstChild, 0)
    if (stressed.some(({ startOffset }) => startOffset === start)) run.role = 'emphasis'
  }
}

const waiting = new Map<ReaderShownText, () => (() => void) | null>()

/**
 * Paints marks on a text before the next frame. The texts of a page wait for each other: all are read before the first
 * one is changed, or the browser would lay the page out once for each.
 */
export function paintMarks(text: ReaderShownText, marks: readonly ReaderSliceMark[], kinds: TappableKinds) {
  if (waiting.size === 0) queueMicrotask(paintWaiting)
  waiting.set(text, () => text.prepare(marks, kinds))
}

function paintWaiting() {
  const texts = [...waiting].filter(([text]) => text.host.isConnected)
  waiting.clear()
  for (const paint of texts.map(([, prepare]) => prepare())) paint?.()
}
