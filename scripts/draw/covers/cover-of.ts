import type { Book, Cover } from '../book.ts'
import { Chance } from '../chance.ts'
import { motif, motifsIn } from '../motifs/all-motifs.ts'
import type { Motif } from '../motifs/motif.ts'
import { type Mood, type Palette, paletteOf, palettes } from '../palettes.ts'
import { cloth } from './cloth.ts'
import { landscape } from './landscape.ts'
import { letters } from './letters.ts'
import { lines } from './lines.ts'
import { opening } from './opening.ts'
import { page } from './page.ts'
import { pattern } from './pattern.ts'
import { plate } from './plate.ts'
import { shapes } from './shapes.ts'
import { still } from './still.ts'

const styles = { landscape, plate, opening, pattern, letters, shapes, lines, cloth, still, page }
type Style = keyof typeof styles

/** A work's file, as far as its cover goes; all but the idea may be left out. */
export interface Work {
  readonly slug: string
  readonly title: string
  readonly author: string
  readonly language: string
  readonly cover?: {
    readonly idea?: string
    readonly mood?: Mood
    readonly style?: Style
    /** The name of a palette, of any mood. */
    readonly palette?: string
    readonly motifs?: readonly string[]
    /** Any word: lets chance fall another way. */
    readonly throw?: string
    readonly title_at?: 'top' | 'bottom' | 'left' | 'right'
    readonly title_room?: number
    readonly title_color?: keyof Palette
    readonly author_color?: keyof Palette
  }
  /** The text of `cover.svg` beside the work's file: a motif of its own, or a whole page of 500 by 700. */
  readonly drawing?: string
}

/** Places and creatures stand well in a country; things are better shown alone. */
const outdoors =
  /\b(river|sea|lake|hill|mountain|road|field|forest|city|street|roof|snow|island|desert|village|shore|sky|garden)s?\b/

function styleOf(idea: string, chance: Chance): Style {
  const alone = ['still', 'cloth', 'pattern', 'letters', 'shapes', 'lines'] as const
  return outdoors.test(idea)
    ? chance.pick(['landscape', 'landscape', 'plate', 'opening', 'lines', 'shapes'])
    : chance.pick([...alone, 'still'])
}

export function coverOf({ slug, title, author, language, cover = {}, drawing }: Work): Cover & { palette: Palette } {
  const { idea = title, mood = 'day' } = cover
  const chance = new Chance(slug + (cover.throw ?? ''))
  const palette = cover.palette
    ? paletteOf(cover.palette)
    : chance.pick(Object.values(palettes[mood]) as [Palette, ...Palette[]])
  const isPage = drawing?.includes('viewBox="0 0 500 700"')
  // Drawings of several works may stand on one sheet, where a name is a gradient's only once.
  const inside = drawing?.replace(/^[\s\S]*?<svg[^>]*>|<\/svg>\s*$/g, '').replace(/(\bid="|url\(#)/g, `$1${slug}-`)
  const own: Motif[] = inside && !isPage ? [{ words: '', drawing: inside }] : []
  const called = [...own, ...(cover.motifs?.map(motif) ?? motifsIn(idea))]
  const [first = motif('book'), ...others] = called
  const book: Book = {
    title,
    author,
    language,
    idea,
    mood,
    palette,
    chance,
    motifs: [first, ...others],
    page:
      isPage && inside
        ? {
            drawing: inside,
            titleAt: cover.title_at ?? 'top',
            titleRoom: cover.title_room,
            titleColor: cover.title_color ?? 'ink',
            authorColor: cover.author_color ?? cover.title_color ?? 'ink',
          }
        : undefined,
  }
  return { ...styles[cover.style ?? (isPage ? 'page' : styleOf(idea, chance))](book), palette }
}
