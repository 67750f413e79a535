/*
 * Draws a row of select boxes for trying the reader: one for the chapter, one for each reading
 * option in a fixed table, and the current place as text. It keeps no state. A choice goes out
 * through a callback, and the boxes show it once the parent passes the new props back in.
 */
import { sampleChapters } from '../../reader/engine/page/sample-chapters'
import {
  ReaderColorTheme,
  ReaderFontFamily,
  ReaderPageTurn,
  ReaderReadingOptions,
  readerLineSpacingFactors,
  readerMarginWidths,
} from '../../reader/look/reading-options'
import styles from './reader-controls.module.css'

/**
 * The keys decide which boxes appear and in what order. The check at the end refuses a key that is
 * no reading option, yet keeps the exact key names for the type below.
 */
const choices = {
  fontSize: [14, 16, 18, 20, 22, 24, 26],
  fontFamily: Object.keys(ReaderFontFamily),
  lineSpacing: Object.keys(readerLineSpacingFactors),
  margin: Object.keys(readerMarginWidths),
  colorTheme: Object.keys(ReaderColorTheme),
  pageTurn: Object.keys(ReaderPageTurn),
} satisfies Partial<Record<keyof ReaderReadingOptions, readonly (string | number)[]>>
type Choice = keyof typeof choices

interface ReaderControlsProps {
  readonly chapterId: string
  readonly options: ReaderReadingOptions
  readonly place: string
  readonly onChapter: (id: string) => void
  readonly onOptions: (options: ReaderReadingOptions) => void
}

/** What a tap on the middle of the page shows. */
export function ReaderControls({ chapterId, options, place, onChapter, onOptions }: ReaderControlsProps) {
  // A select box reports text, so a font size of "18" has to become the number 18 again; the other
  // options are strings already. The parent receives a complete set of options, not just the
  // changed one.
  const change = (name: Choice, value: string) =>
    onOptions(ReaderReadingOptions.with(options, { [name]: name === 'fontSize' ? Number(value) : value }))
  // The option elements have no value attribute, so the browser reports their text as the value.
  return (
    <div class={styles.controls}>
      <select value={chapterId} onChange={(event) => onChapter(event.currentTarget.value)}>
        {sampleChapters.map((id) => (
          <option key={id}>{id}</option>
        ))}
      </select>
      {(Object.keys(choices) as Choice[]).map((name) => (
        <select
          key={name}
          name={name}
          aria-label={name}
          value={options[name]}
          onChange={(event) => change(name, event.currentTarget.value)}
        >
          {choices[name].map((value) => (
            <option key={value}>{value}</option>
          ))}
        </select>
      ))}
      <span>{place}</span>
    </div>
  )
}
