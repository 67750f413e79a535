import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { VarnelSemantics } from '../../../text/semantics'
import { textNow } from '../../../text/use-text'
import type { LaidOutText } from '../layout/text-layout'
import { ReaderDiscretionaryBreaks } from '../values/discretionary-breaks'
import type { ReaderTextSlice } from '../values/text-page'
import { lineBoxes } from './line-boxes'
import styles from './shown-text.module.css'
import type { ReaderSliceMark } from './slice-marks'

interface Shown {
  readonly slice: ReaderTextSlice
  readonly text: LaidOutText
}

/**
 * A finger touches marked words themselves. For keys and screen readers an unseen button lies over the beginning of each
 * mark, in their order; no finger ever meets it.
 */
export const markButtons = ({ slice, text }: Shown, marks: readonly ReaderSliceMark[]): readonly Element[] =>
  marks.map((mark) => {
    const [box] = lineBoxes(text, mark.start, mark.end)
    const button = document.createElement('button')
    button.type = 'button'
    button.className = styles.button!
    button.ariaLabel = nameOf(mark, wordsOf(slice, mark))
    if (box) {
      const { left, right, top, bottom } = box
      button.style.cssText = `left:${left}px;top:${top}px;width:${right - left}px;height:${bottom - top}px`
    }
    return button
  })

/** A long passage was heard with its paragraph: a button only has to tell which one it is. */
const longestName = 40

/** Without the joiners that stand for white space. */
function wordsOf({ breaks, text }: ReaderTextSlice, { start, end }: ReaderSliceMark): string {
  const words = ReaderDiscretionaryBreaks.sourceText(breaks, text, start, end).replaceAll('\u2060', '')
  return words.length <= longestName ? words : `${[...words.slice(0, longestName)].slice(0, -1).join('')}…`
}

function nameOf(mark: ReaderSliceMark, words: string): string {
  const { pair } = VarnelSemantics
  const text = textNow(VarnelReaderPageText)
  switch (mark.kind) {
    case 'footnote':
      return text.footnote({ marker: mark.footnote.displayMarker })
    case 'mention':
      return pair(text.note, words)
    case 'term':
      return pair(text.term, words)
    case 'highlight':
      return pair(text.highlight, words)
    case 'explain':
      return pair(text.explanation, words)
    case 'link':
      return pair(text.link, words)
    case 'meaning':
      return pair(words, mark.value)
  }
}
