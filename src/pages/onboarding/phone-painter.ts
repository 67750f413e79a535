/*
 * Paints the phone's screen on a canvas in units of which 720 make its width, so the caller sets
 * the pen's scale beforehand. paintPhone covers the last picture completely, then goes from the
 * frame and title to the wheel's rows, the button and the hint. Nothing is remembered here between
 * frames: the look comes from the phone and the clock. The helpers share the pen, so its colour,
 * font and alpha carry over from one step to the next unless set again or restored.
 */
import { serifFaces } from '../../ui/type/serif-faces'
import { VarnelTypographyLocale } from '../../ui/type/typography-locale'
import { drum, type OnboardingPhone, screenUnits } from './onboarding-phone'

const ember = '#d97706'
const paleEmber = '#faddc0'
const deepEmber = '#8e3f16'
const ink = '#1a1714'
const paper = '#fbf7f0'
const faintPaper = 'rgb(251 247 240 / 15%)'
const quietPaper = 'rgb(251 247 240 / 60%)'

export const sansFace = '"Archivo Variable"'
const sans = (weight: number, size: number) => `${weight} ${size}px ${sansFace}, system-ui, sans-serif`
const mono = (size: number) => `500 ${size}px ui-monospace, monospace`

/** The faces that bring the letters of a language, also where the device has none. */
function facesOf(code: string): string {
  const faces = VarnelTypographyLocale.serifFaces(VarnelTypographyLocale.resolveTag(code))
  // The first face that has a letter wins, and the generic serif catches what the named ones lack.
  return [...faces.map((face) => `"${serifFaces[face].family}"`), 'serif'].join(', ')
}

interface Writing {
  readonly font: string
  readonly color: string
  readonly align?: CanvasTextAlign
  readonly baseline?: CanvasTextBaseline
}

/** Paints the screen of the phone in its own units. */
export function paintPhone(pen: CanvasRenderingContext2D, phone: OnboardingPhone, clock: string): void {
  const { clarity, own, text, wheel, button } = phone
  // The last frame left its alpha at the clarity. The ground must be opaque, as it also wipes away
  // the old picture.
  pen.globalAlpha = 1
  pen.fillStyle = ember
  pen.fillRect(0, 0, screenUnits.width, screenUnits.height)
  pen.globalAlpha = clarity
  paintFrame(pen, clock)
  // The title slides down while it appears: its first baseline goes from 274 at clarity 0 to 300
  // at clarity 1.
  const end = writeTitle(pen, own.prompt, own, 300 - (1 - clarity) * 26)
  write(pen, `SYSTEM · ${phone.systemTag.toUpperCase()}`, 60, end + 4, { font: mono(24), color: quietPaper })

  pen.fillStyle = faintPaper
  pen.fillRect(48, drum.middle - 64, 624, 128)
  pen.fillStyle = quietPaper
  for (const y of [drum.middle - 64, drum.middle + 64]) pen.fillRect(48, y - 1, 624, 2)
  // The wheel's position may lie between rows: at 1.25, row 1 is -0.25 and row 2 is 0.75 away.
  // Each row sets its own alpha, so the clarity is passed along.
  for (const [row, { name, code }] of text.langs.entries()) paintRow(pen, name, code, row - wheel.position, clarity)

  pen.globalAlpha = clarity
  paintButton(pen, phone)
  // Confirming also changes the button's label, which hasChanged compares, so this line is
  // repainted along with it.
  const hint = phone.isConfirmed.peek() ? '· · ·' : `↕  ${own.hint}`
  write(pen, hint, 360, button.y - 40, {
    font: `${mono(22)}, ${facesOf(own.code)}`,
    color: quietPaper,
    align: 'center',
  })
}

function write(pen: CanvasRenderingContext2D, text: string, x: number, y: number, writing: Writing) {
  pen.font = writing.font
  pen.fillStyle = writing.color
  pen.textAlign = writing.align ?? 'left'
  pen.textBaseline = writing.baseline ?? 'alphabetic'
  pen.fillText(text, x, y)
}

function fillRound(pen: CanvasRenderingContext2D, color: string, ...[x, y, width, height, radius]: number[]) {
  pen.fillStyle = color
  pen.beginPath()
  pen.roundRect(x!, y!, width!, height!, radius)
  pen.fill()
}

/** What phones show around whatever is open. */
function paintFrame(pen: CanvasRenderingContext2D, clock: string) {
  fillRound(pen, ink, 260, 34, 200, 58, 29)
  write(pen, clock, 58, 64, { font: sans(600, 34), color: paper, baseline: 'middle' })
  pen.strokeStyle = paper
  pen.lineWidth = 3
  pen.beginPath()
  pen.roundRect(608, 50, 54, 28, 7)
  pen.stroke()
  // These two fills rely on the paper colour that writing the clock left in the pen; the stroke
  // doesn't change it.
  pen.fillRect(614, 56, 34, 16)
  pen.fillRect(665, 58, 5, 12)
  write(pen, '▶ VARNEL', 60, 182, { font: mono(24), color: quietPaper })
  write(pen, '01 / 02', 660, 182, { font: mono(24), color: quietPaper, align: 'right' })
  pen.fillStyle = paper
  pen.fillRect(60, 200, 600, 6)
  fillRound(pen, paper, 240, screenUnits.height - 42, 240, 10, 5)
}

/** One language, `away` rows from the middle: smaller, paler and flatter the farther it is. */
function paintRow(pen: CanvasRenderingContext2D, name: string, code: string, away: number, clarity: number) {
  const angle = drum.turn * away
  // At 0.4 radians a row, this keeps rows up to 3.625 away. The fourth would be at 1.6, past the
  // quarter turn, where the cosine is negative and the letters would stand on their heads.
  if (Math.abs(angle) > 1.45) return
  // 1 in the middle, 0 from one whole row away, so at most two neighbouring rows are highlighted
  // while the wheel turns.
  const closeness = Math.max(0, 1 - Math.abs(away))
  pen.save()
  pen.translate(360, drum.middle + drum.radius * Math.sin(angle))
  pen.scale(1, Math.cos(angle))
  // The middle row gets the full clarity. One row away the cosine is about 0.92, which gives 0.82
  // for the curve times 0.55 for the closeness, about 0.45 in all.
  pen.globalAlpha = clarity * (0.18 + 0.82 * Math.cos(angle) ** 3) * (0.55 + 0.45 * closeness)
  // The size grows smoothly from 60 to 74, but the weight switches halfway between two rows.
  const font = `${sans(closeness > 0.5 ? 800 : 600, 60 + 14 * closeness)}, ${facesOf(code)}`
  write(pen, name, 0, 2, { font, color: paper, align: 'center', baseline: 'middle' })
  if (closeness > 0.01) {
    pen.globalAlpha = clarity * closeness
    const mark = { font: mono(22), color: paper, baseline: 'middle' } as const
    // The origin is now the middle of the row, so the marks end up at 70 and 650 on the screen.
    // They are flattened together with the name.
    write(pen, '▶', -290, 2, mark)
    write(pen, code.toUpperCase(), 290, 2, { ...mark, align: 'right' })
  }
  pen.restore()
}

function paintButton(pen: CanvasRenderingContext2D, phone: OnboardingPhone) {
  const { x, y, width, height } = phone.button
  const isConfirmed = phone.isConfirmed.peek()
  const size = 1 - 0.04 * phone.press
  pen.save()
  // With the origin in the button's middle, a press shrinks it evenly from all sides, down to 0.96
  // of its size.
  pen.translate(x + width / 2, y + height / 2)
  pen.scale(size, size)
  fillRound(pen, isConfirmed ? paleEmber : ink, -width / 2, -height / 2, width, height, height / 2)
  const font = `${sans(800, 40)}, ${facesOf(phone.chosen.code)}`
  const look = { font, color: isConfirmed ? deepEmber : paper } as const
  write(pen, phone.buttonLabel, 0, 2, { ...look, align: 'center', baseline: 'middle' })
  pen.restore()
}

interface TitleLanguage {
  readonly code: string
  readonly latin: boolean
}

/** As large as two lines allow. Returns where the next thing can stand. */
function writeTitle(pen: CanvasRenderingContext2D, text: string, { code, latin }: TitleLanguage, top: number): number {
  // Capitals follow the rules of the language: a Turkish i keeps its dot. Breaking comes
  // afterwards, since capitals are wider.
  const words = wordsOf(latin ? text.toLocaleUpperCase(code) : text, code)
  const fontOf = (size: number) => (latin ? `condensed ${sans(900, size)}` : `900 ${size}px ${facesOf(code)}`)
  let size = 70
  let lines = linesOf(pen, words, fontOf(size))
  // The size goes from 70 in steps of 4 and ends at 42 at the latest, because 46 still passes the
  // test. A text that needs more than two lines even then keeps them. Only titles that aren't
  // latin also shrink to avoid a lonely last line.
  while (size > 44 && (lines.length > 2 || (!latin && isLonely(lines)))) {
    size -= 4
    lines = linesOf(pen, words, fontOf(size))
  }
  for (const [line, words] of lines.entries())
    write(pen, words, 56, top + line * size, { font: fontOf(size), color: paper })
  // This is the baseline a further line would have: two lines of 70 from 300 give 440, so the
  // system's line stands at 444.
  return top + lines.length * size
}

/** A last line of one or two letters. */
const isLonely = (lines: readonly string[]) => lines.length > 1 && [...lines.at(-1)!].length < 3

/** Where lines may break, also in languages that write no spaces. Signs and spaces stay with the word before them. */
function wordsOf(text: string, code: string): readonly string[] {
  const words = ['']
  let hasWord = false
  for (const { segment, isWordLike = false } of new Intl.Segmenter(code, { granularity: 'word' }).segment(text)) {
    // Signs before the first word stay with that word: "¿Qué idioma?" becomes "¿Qué " and
    // "idioma?". Joined together, the pieces always give the text again.
    if (isWordLike && hasWord) words.push(segment)
    else words[words.length - 1] += segment
    hasWord ||= isWordLike
  }
  return words
}

function linesOf(pen: CanvasRenderingContext2D, words: readonly string[], font: string): readonly string[] {
  // measureText uses the pen's current font, so it must be set before any word is measured.
  pen.font = font
  const lines: string[] = []
  for (const word of words) {
    const longer = (lines.at(-1) ?? '') + word
    // A space at the end takes no room, as it isn't seen. A word wider than 600 gets a line to
    // itself and runs over, since words are never split.
    if (lines.length > 0 && pen.measureText(longer.trimEnd()).width <= 600) lines[lines.length - 1] = longer
    else lines.push(word)
  }
  return lines
}
