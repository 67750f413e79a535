import { Chance } from './chance.ts'
import { symbolsFor } from './motifs/all-motifs.ts'
import { mix, type Palette, palettes } from './palettes.ts'
import { extras, hairs } from './portrait-parts.ts'

/** A person's file, as far as their portrait goes. */
export interface Sitter {
  readonly slug: string
  readonly name: string
  /** In plain words: "a man of sixty with a grey moustache and a glass of tea". */
  readonly picture?: string
}

const skins = { pale: '#f3cfb3', fair: '#eebf98', tan: '#d69a6c', brown: '#a9683f', dark: '#744329' }

function hairOf(words: string, chance: Chance): string {
  if (/\bwhite (hair|beard)|\bold\b/.test(words)) return '#f2ede2'
  if (/\b(silver|grey) (hair|moustache|beard)|\bseventy\b/.test(words)) return '#c3bfb8'
  if (/\bsixty|fifty/.test(words)) return chance.pick(['#8f8a84', '#5d514a', '#b9b2a8'])
  return chance.pick(['#221a1c', '#2b2326', '#3a2a24'])
}

/** A head and shoulders from the words that describe them; the same words give the same face. */
export function portrait({ slug, name, picture = name }: Sitter): {
  readonly art: string
  readonly colors: Readonly<Record<string, string>>
} {
  const chance = new Chance(slug)
  const words = picture.toLowerCase()
  const palette = chance.pick(
    Object.values(palettes).flatMap((group) => Object.values(group)) as [Palette, ...Palette[]],
  )
  const tone = (Object.keys(skins) as (keyof typeof skins)[]).find((each) => words.includes(`${each}-skinned`))
  const skin = skins[tone ?? chance.pick(['pale', 'fair', 'fair', 'tan'])]
  const ground = chance.pick([palette.light, palette.mid, palette.accent, palette.paper])
  const coat = ground === palette.mid ? palette.deep : chance.pick([palette.deep, palette.mid])
  const hair = hairs.find((part) => part.words.test(words))
  const worn = extras.filter((part) => part.words.test(words))
  const isPlump = /\b(plump|round-faced)\b/.test(words)
  const isThin = /\b(thin|tall)\b/.test(words)
  const width = isPlump ? 1.12 : isThin ? 0.9 : 1

  const eyes = /\basleep\b/.test(words)
    ? '<path class="line" d="M104 118c4 4 10 4 14 0M138 118c4 4 10 4 14 0"/>'
    : /\blaughing\b/.test(words)
      ? '<path class="line" d="M103 119c4-6 11-6 15 0M138 119c4-6 11-6 15 0"/>'
      : '<circle class="dot" cx="111" cy="118" r="4"/><circle class="dot" cx="145" cy="118" r="4"/>'
  const brows = /\braised eyebrow/.test(words)
    ? 'M102 106h16M138 96c6-4 12-4 16 2'
    : 'M102 106c5-4 11-4 16-1M138 105c5-3 11-3 16 1'
  const mouth = /\blaughing\b/.test(words)
    ? '<path fill="var(--paper)" stroke="var(--ink)" stroke-width="3" d="M111 142h34c-2 18-32 18-34 0z"/>'
    : `<path class="line" d="M118 ${chance.is(0.15) && !words.includes('kind') ? '147h18' : '145c6 5 13 5 20 0'}"/>`

  const drawing = `
    <path fill="${ground}" d="M0 0h256v256H0z"/><circle cx="${chance.pick([104, 128, 152])}" cy="118" r="${chance.between(88, 104)}" fill="${mix(ground, palette.paper, 0.3)}"/>
    ${worn.map((part) => part.back ?? '').join('')}${hair?.back ?? ''}
    <path fill="var(--coat)" d="M28 256c2-44 26-62 74-72h52c48 10 72 28 74 72z"/><path fill="${mix(skin, '#7a3b25', 0.22)}" d="M108 150h40v34c-8 16-32 16-40 0z"/>
    <g transform="translate(128 0) scale(${width} 1) translate(-128 0)">
      <path fill="var(--skin)" d="M86 110c0-38 16-54 42-54s42 16 42 54c0 36-16 62-42 62s-42-26-42-62z"/><circle fill="var(--skin)" cx="86" cy="122" r="9"/><circle fill="var(--skin)" cx="170" cy="122" r="9"/>
      <g fill="#d9503a" opacity=".22"><circle cx="102" cy="136" r="9"/><circle cx="154" cy="136" r="9"/></g>
      ${eyes}<path class="line" d="${brows}M129 120c-2 7-5 11 1 13"/>${mouth}${hair?.front ?? ''}
    </g>${worn.map((part) => part.front ?? '').join('')}`
  return { art: symbolsFor(drawing) + drawing, colors: { ...palette, skin, hair: hairOf(words, chance), coat } }
}
