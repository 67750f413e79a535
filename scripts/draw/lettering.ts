/*
 * Sets text into fixed places on a sheet, as large as it fits. The imports register the typefaces,
 * and language and voice together choose among them. Ordinary lettering is put into the document
 * and measured at several sizes until the largest that fits is found. Stacked lettering is broken
 * into rows, measured once and scaled by proportion. Either way the sheet must already be in the
 * document, since the result rests on real layout.
 */
import '@fontsource/ma-shan-zheng'
import '@fontsource/noto-serif-myanmar/400.css'
import '@fontsource/noto-serif-myanmar/700.css'
import '@fontsource/unifrakturmaguntia'
import '@fontsource/zcool-xiaowei'
import '@fontsource-variable/dancing-script'
import '@fontsource-variable/eb-garamond'
import '@fontsource-variable/eb-garamond/wght-italic.css'
import '@fontsource-variable/jost'
import '@fontsource-variable/noto-naskh-arabic'
import '@fontsource-variable/noto-serif-devanagari'
import '@fontsource-variable/noto-serif-hebrew'
import '@fontsource-variable/noto-serif-jp'
import '@fontsource-variable/noto-serif-khmer'
import '@fontsource-variable/noto-serif-kr'
import '@fontsource-variable/noto-serif-lao'
import '@fontsource-variable/noto-serif-sc'
import '@fontsource-variable/noto-serif-thai'
import '@fontsource-variable/source-serif-4/opsz.css'

/** What a line is to sound like; each script answers with the face it has. */
export type Voice = 'book' | 'italic' | 'modern' | 'display' | 'brush'

export interface Lettering {
  readonly text: string
  readonly language: string
  readonly voice: Voice
  /** Left, top, width and height of the place it may take. */
  readonly place: readonly [number, number, number, number]
  /** The size it has where there is room; a longer text is set smaller. */
  readonly size: number
  readonly color: string
  /**
   * Runs along the line, while stand moves the whole block across the lines. In vertical text
   * align start is therefore the top, and stand start is the right edge.
   */
  readonly align?: 'start' | 'center' | 'end'
  readonly stand?: 'start' | 'center' | 'end'
  readonly weight?: number
  /** In ems. */
  readonly spacing?: number
  readonly leading?: number
  readonly isVertical?: boolean
  readonly isUpper?: boolean
  /** Sets each word or two on a line as wide as the place. */
  readonly isStacked?: boolean
}

/**
 * A browser goes through the families for each character, so a title in one of these scripts finds
 * its letters here when the faces before it have none.
 */
const otherScripts =
  '"Noto Naskh Arabic Variable", "Noto Serif Thai Variable", "Noto Serif KR Variable", "Noto Serif Hebrew Variable", "Noto Serif Devanagari Variable", "Noto Serif Khmer Variable", "Noto Serif Lao Variable", "Noto Serif Myanmar"'

const faces: Record<Voice, string> = {
  book: '"EB Garamond Variable"',
  italic: '"EB Garamond Variable"',
  modern: '"Jost Variable"',
  display: '"Source Serif 4 Variable"',
  brush: '"EB Garamond Variable"',
}

const chineseFaces: Record<Voice, string> = {
  book: '"Noto Serif SC Variable"',
  italic: '"ZCOOL XiaoWei"',
  modern: '"Noto Serif SC Variable"',
  display: '"ZCOOL XiaoWei"',
  brush: '"Ma Shan Zheng"',
}

/** Chinese and Japanese are set in columns as well as in lines. */
export const hasColumns = (language: string) => /^(zh|ja)/.test(language)

/**
 * Chinese and Japanese share many code points that are drawn differently, so the language has to
 * choose the face; a plain fallback would take whichever came first.
 */
function familyOf(language: string, voice: Voice): string {
  if (language === 'ja') return `"Noto Serif JP Variable"`
  if (language.startsWith('zh')) return `${chineseFaces[voice]}, "Noto Serif SC Variable", "Noto Serif JP Variable"`
  return `${faces[voice]}, "Source Serif 4 Variable", ${otherScripts}`
}

/** Words that must not be torn at the end of a line, each in a piece of its own. */
function pieces({ text, language }: Lettering): (string | HTMLElement)[] {
  // Other languages are left whole for the browser to break.
  if (!hasColumns(language)) return [text]
  const words: string[] = []
  // Chinese and Japanese have no spaces between words, so the word borders have to come from the
  // segmenter.
  for (const { segment } of new Intl.Segmenter(language, { granularity: 'word' }).segment(text)) {
    const clings = /^[的了之与和在里はのとがをにでへも、，。：；！？·…—」』》）]/.test(segment)
    // A particle or closing mark joins the piece before it, so that no line begins with it: 山, 的,
    // 书 become 山的 and 书. At the very start there is nothing to join, and it opens a piece itself.
    if (clings && words.length) words[words.length - 1] += segment
    else words.push(segment)
  }
  return words.map((word) => {
    const piece = document.createElement('span')
    // From six characters on a piece may break, or it could force the whole text down to a tiny
    // size.
    if (word.length < 6) piece.style.whiteSpace = 'nowrap'
    piece.textContent = word
    return piece
  })
}

/** Sets the text as large as its place allows. */
export function letter(on: HTMLElement, lettering: Lettering): void {
  const { language, voice, place, color, align = 'center', stand = 'start', weight = 500, isVertical } = lettering
  const [left, top, width, height] = place
  // The frame keeps the fixed place, while the words inside grow with their size and are what is
  // measured.
  const frame = document.createElement('div')
  const words = document.createElement('div')
  words.lang = language
  words.dir = 'auto'
  words.append(...pieces(lettering))
  Object.assign(frame.style, {
    position: 'absolute',
    left: `${left}px`,
    top: `${top}px`,
    width: `${width}px`,
    height: `${height}px`,
    display: 'flex',
    writingMode: isVertical ? 'vertical-rl' : 'horizontal-tb',
    flexDirection: 'column',
    justifyContent: stand,
  })
  // Spacing is dropped for scripts such as Arabic and Hindi, whose joined letters it would pull
  // apart. Chinese and Japanese are not slanted, as their italic voice is a matter of typeface.
  Object.assign(words.style, {
    color,
    fontFamily: familyOf(language, voice),
    fontStyle: voice === 'italic' && !hasColumns(language) ? 'italic' : 'normal',
    fontWeight: `${weight}`,
    letterSpacing: `${/^(ar|fa|ur|hi|he)/.test(language) ? 0 : (lettering.spacing ?? 0)}em`,
    lineHeight: `${lettering.leading ?? 1.12}`,
    textAlign: align,
    textTransform: lettering.isUpper ? 'uppercase' : 'none',
    textWrap: 'balance',
    wordBreak: language === 'ko' ? 'keep-all' : 'normal',
    fontOpticalSizing: 'auto',
  })
  frame.append(words)
  on.append(frame)
  if (lettering.isStacked) {
    stack(words, lettering)
    return
  }
  // Leaves the tried size on the words as a side effect. Scroll sizes catch text that spills out
  // of its box, and one pixel is allowed for rounding.
  const fits = (size: number) => {
    words.style.fontSize = `${size}px`
    return (
      Math.max(words.scrollWidth, words.offsetWidth) <= width + 1 &&
      Math.max(words.scrollHeight, words.offsetHeight) <= height + 1
    )
  }
  // The search keeps fitting below tooLarge. The 9 is taken as fitting without a test, and the + 1
  // lets the full size be reached: for 18 it tries 14, 16, 17 and 18 if all fit.
  let [fitting, tooLarge] = [9, lettering.size + 1]
  while (tooLarge - fitting > 1) {
    const size = (fitting + tooLarge) >> 1
    if (fits(size)) fitting = size
    else tooLarge = size
  }
  // The last size tried may have been too large, so the one that fits is set again.
  fits(fitting)
}

function stack(words: HTMLElement, { text, place: [, , width, height], size, leading = 1 }: Lettering): void {
  // The longer the text, the longer its lines, so that the block keeps the shape of the page.
  const full = Math.max(8, Math.sqrt(text.length * 2.4))
  const rows: string[] = []
  for (const word of text.split(' ')) {
    const last = rows.at(-1)
    // A word joins the row while both lengths together stay below full; a longer word gets a row
    // to itself.
    if (last !== undefined && last.length + word.length < full) rows[rows.length - 1] += ` ${word}`
    else rows.push(word)
  }
  const lines = rows.map((row) => {
    const line = document.createElement('div')
    line.textContent = row
    Object.assign(line.style, { whiteSpace: 'nowrap', width: 'max-content', fontSize: '100px' })
    return line
  })
  words.replaceChildren(...lines)
  // Width grows in step with size, so one measurement at 100 pixels is enough: a row 800 wide in a
  // place of 400 is set at 50, unless size is smaller.
  const sizes = lines.map((line) => Math.min(size, (100 * width) / line.offsetWidth))
  // If the rows are too high together, all shrink by the same share and keep their proportions;
  // they are never enlarged.
  const share = Math.min(1, height / (sizes.reduce((sum, each) => sum + each, 0) * leading))
  for (const [index, line] of lines.entries()) line.style.fontSize = `${(sizes[index] ?? size) * share}px`
}
