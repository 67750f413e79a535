/**
 * What a portrait is put together from, in a field of 256 by 256 with the face around 128, 116. Colours are roles:
 * `skin`, `hair`, `coat`, `trim` and the inks of the palette.
 */
export interface Part {
  /** The words of a description that call for it. */
  readonly words: RegExp
  /** Behind the head. */
  readonly back?: string
  readonly front?: string
}

const fill = (role: string, path: string) => `<path fill="var(--${role})" d="${path}"/>`
const stroke = (role: string, width: number, path: string) =>
  `<path fill="none" stroke="var(--${role})" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" d="${path}"/>`
const thing = (
  name: string,
  x: number,
  y: number,
  size: number,
  colors = '--a:var(--ink);--b:var(--accent);--c:var(--paper)',
) => `<g style="${colors}"><use href="#${name}" x="${x}" y="${y}" width="${size}" height="${size}"/></g>`

const crown = 'M86 122c-8-46 12-74 44-74s50 28 40 74c-4-18-8-28-18-36-18 8-38 6-48 2-8 8-14 18-18 34z'
const braid = (x: number) =>
  [0, 1, 2, 3, 4]
    .map((i) => `<ellipse fill="var(--hair)" cx="${x}" cy="${156 + i * 15}" rx="${11 - i}" ry="9.5"/>`)
    .join('')

/** One of these, the first that is called for. */
export const hairs: readonly Part[] = [
  {
    words: /\bshaved|bald/,
    front: `<g opacity=".38">${fill('hair', 'M90 104c-2-36 16-54 38-54s42 18 38 54c-8-20-20-26-38-26s-30 6-38 26z')}</g>`,
  },
  {
    words: /\bbraids?\b/,
    back: `${braid(84)}${braid(172)}`,
    front: fill('hair', 'M84 136c-10-56 8-88 44-88s54 32 44 88c-2-26-14-46-42-60-4 20-32 28-46 60z'),
  },
  {
    words: /\btied up|\bbun\b/,
    back: '<circle fill="var(--hair)" cx="128" cy="40" r="21"/>',
    front: fill('hair', 'M86 118c-6-44 14-68 42-68s50 24 42 68c-8-22-22-36-42-38-20 2-34 16-42 38z'),
  },
  {
    words: /\bparting\b/,
    back: '<ellipse fill="var(--hair)" cx="128" cy="150" rx="50" ry="24"/>',
    front: fill('hair', 'M84 132c-8-54 12-84 43-84 0 34-18 62-43 84zM172 132c8-54-12-84-43-84 0 34 18 62 43 84z'),
  },
  {
    words: /\bwind-blown|\bcurly/,
    back: fill(
      'hair',
      'M80 150c-16-60 0-104 50-106 40-2 70 10 96 0-6 16-16 22-28 26 14 4 24 4 34 0-8 16-24 22-40 22 8 8 16 12 26 12-10 12-26 12-38 8-2 20-6 30-14 40z',
    ),
    front: fill('hair', 'M86 118c-6-46 14-70 44-70 26 0 46 20 42 56-20-4-34-12-44-24-10 16-28 22-42 38z'),
  },
  {
    words: /\b(woman|girl)\b.*\b(short|laughing)\b|\bshort\b.*\bwoman/,
    back: fill('hair', 'M80 146c-10-64 4-102 48-102s58 38 48 102c-8 8-20 6-24 0H104c-6 6-16 8-24 0z'),
    front: fill('hair', 'M86 116c-4-44 14-66 42-66 30 0 48 24 42 66-6-16-14-28-24-34-16 12-44 10-60 34z'),
  },
  {
    words: /\b(woman|girl)\b/,
    back: fill('hair', 'M76 204c-14-90-6-160 52-160s66 70 52 160c-20 10-84 10-104 0z'),
    front: fill('hair', 'M84 128c-6-52 12-80 44-80s52 28 44 80c-4-24-18-40-34-48-14 18-42 22-54 48z'),
  },
  {
    words: /\b(sixty|old|seventy)\b/,
    front: fill('hair', 'M84 128c-6-20-4-44 8-56 0 20-2 34 0 52zM172 128c6-20 4-44-8-56 0 20 2 34 0 52z'),
  },
  { words: /./, front: fill('hair', crown) },
]

/** Any number of these. */
export const extras: readonly Part[] = [
  {
    words: /\btrain window/,
    back: `${fill('light', 'M24 20h208v180H24z')}${fill('mid', 'M24 150c60-40 120-10 208-34v84H24z')}${stroke('paper', 8, 'M24 20h208v180H24z')}`,
  },
  {
    words: /\bunder a yellow umbrella|\bone umbrella/,
    back: `${stroke('ink', 5, 'M206 90v150')}<g style="--a:var(--accent);--b:var(--light);--c:var(--accent)"><use href="#umbrella" x="24" y="-4" width="220" height="220"/></g>`,
  },
  {
    words: /\bbeard\b/,
    front: `${fill('hair', 'M88 128c2 52 16 76 40 76s38-24 40-76c-8 12-14 14-22 12-8-6-28-6-36 0-8 2-16 0-22-12z')}${fill('deep', 'M116 148c8 5 16 5 24 0-4 8-20 8-24 0z')}`,
  },
  {
    words: /\bmoustache\b/,
    front: fill('hair', 'M128 136c10-8 26-2 32 8-10 2-24 4-32-2-8 6-22 4-32 2 6-10 22-16 32-8z'),
  },
  {
    words: /\bglasses\b/,
    front: `${stroke('ink', 4, 'M122 118c4-3 8-3 12 0M96 114l-8-2M160 114l8-2')}<g fill="var(--paper)" fill-opacity=".35" stroke="var(--ink)" stroke-width="4"><circle cx="109" cy="118" r="14"/><circle cx="147" cy="118" r="14"/></g>`,
  },
  { words: /\bfrost\b/, front: stroke('paper', 3, 'M102 110l8 6M106 120l-4 4M142 112l8 8M152 110l-2 6') },
  {
    words: /\bfur hat/,
    front: `${fill('deep', 'M76 92c-8-52 20-74 52-74s60 22 52 74c-20 8-84 8-104 0z')}${fill('hair', 'M68 78c20-10 100-10 120 0 8 10 6 22 0 28-24-8-96-8-120 0-6-6-8-18 0-28zM70 98c14 4 18 20 16 46-14 4-22-20-16-46zM186 98c-14 4-18 20-16 46 14 4 22-20 16-46z')}`,
  },
  {
    words: /\bknitted cap/,
    front: `${fill('accent', 'M82 92c-4-46 16-68 46-68s50 22 46 68z')}${fill('paper', 'M78 84c30-10 70-10 100 0v20c-30-8-70-8-100 0z')}${stroke('light', 3, 'M92 86v14M106 83v14M120 82v14M134 82v14M148 83v14M162 86v14')}`,
  },
  {
    words: /\bporter’s cap|\bpeaked cap/,
    front: `${fill('deep', 'M82 84c-12-20-4-44 46-44s58 24 46 44z')}${fill('accent', 'M82 78h92v14H82z')}${fill('ink', 'M82 90h92c4 4 6 10 4 14-30-10-70-10-100 0-2-4 0-10 4-14z')}`,
  },
  {
    words: /\bstraw hat/,
    front: `${fill('light', 'M84 84c-2-40 14-56 44-56s46 16 44 56z')}${fill('accent', 'M84 72h88v14H84z')}${fill('light', 'M46 90c40-18 124-18 164 0 6 12-4 14-14 10-40-12-96-12-136 0-10 4-20 2-14-10z')}`,
  },
  {
    words: /\braincoat\b/,
    back: fill('coat', 'M70 190c-18-90-2-160 58-160s76 70 58 160z'),
    front: `<path fill="var(--coat)" fill-rule="evenodd" d="M72 196c-16-90-4-164 56-164s72 74 56 164c-18 10-94 10-112 0zM128 62c-32 0-42 30-40 62 2 30 16 50 40 50s38-20 40-50c2-32-8-62-40-62z"/>`,
  },
  {
    words: /\bheadphones\b/,
    front: `${stroke('ink', 9, 'M82 118c-8-60 20-84 46-84s54 24 46 84')}${fill('accent', 'M70 104h16v36H70c-10 0-10-36 0-36zM186 104h-16v36h16c10 0 10-36 0-36z')}`,
  },
  {
    words: /\bsawdust\b/,
    front: `<g fill="var(--paper)"><circle cx="104" cy="62" r="3"/><circle cx="120" cy="56" r="2.4"/><circle cx="140" cy="64" r="3"/><circle cx="152" cy="74" r="2.4"/><circle cx="112" cy="74" r="2"/></g>`,
  },
  {
    words: /\bpencil behind/,
    front: `<g transform="rotate(-24 172 104)"><path fill="var(--accent)" d="M166 62h9v58h-9z"/><path fill="var(--paper)" d="M166 62l4.500-12 4.500 12z"/></g>`,
  },
  {
    words: /\bearrings\b/,
    front:
      '<g fill="none" stroke="var(--accent)" stroke-width="5"><circle cx="84" cy="148" r="10"/><circle cx="172" cy="148" r="10"/></g>',
  },
  {
    words: /\bhair clip/,
    front: '<path fill="var(--accent)" d="M146 74c8-8 20-6 26 2l8-5-2 13-8-3c-8 6-20 4-24-7z"/>',
  },
  {
    words: /\bscarf\b/,
    front: `${fill('accent', 'M86 180c26 14 58 14 84 0 8 10 6 22 0 28-26 12-58 12-84 0-6-6-8-18 0-28zM146 204l26-4 8 56h-30z')}${stroke('paper', 5, 'M100 186v24M120 190v24M142 190v24M160 184v22M152 226l26-3M153 242l28-3')}`,
  },
  {
    words: /\bstriped jersey/,
    front: stroke('paper', 7, 'M70 214c36 8 80 8 116 0M58 234c44 8 96 8 140 0M50 252c50 6 106 6 156 0'),
  },
  {
    words: /\btape measure/,
    front: `${stroke('accent', 12, 'M94 184c-8 26-10 46-8 80M162 184c8 26 10 46 8 80')}${stroke('ink', 2, 'M88 206h7M86 218h7M85 230h7M84 242h7M163 206h7M165 218h7M166 230h7M167 242h7')}`,
  },
  {
    words: /\bcardigan\b/,
    front: `${fill('paper', 'M108 182l20 44 20-44z')}${stroke('ink', 3, 'M104 180l24 50 24-50M128 230v26')}`,
  },
  {
    words: /\bnapkin\b/,
    front: fill('paper', 'M100 184c18 10 38 10 56 0 8 20 10 44 4 64-20 10-44 10-64 0-6-20-4-44 4-64z'),
  },
  { words: /\bbird on/, front: thing('bird', 166, 146, 62, '--a:var(--accent);--b:var(--ink);--c:var(--paper)') },
  {
    words: /\bthree cats/,
    front: `${thing('cat', 14, 176, 76)}${thing('cat', 92, 190, 66, '--a:var(--accent);--b:var(--ink);--c:var(--paper)')}${thing('cat', 164, 174, 80, '--a:var(--paper);--b:var(--ink);--c:var(--ink)')}`,
  },
  {
    words: /\bmagnifying/,
    front: `<circle cx="147" cy="118" r="27" fill="var(--paper)" fill-opacity=".45" stroke="var(--ink)" stroke-width="7"/><circle cx="147" cy="118" r="8" fill="var(--ink)"/>${stroke('ink', 11, 'M168 140l34 42')}`,
  },
  {
    words: /\btower of books/,
    front: [0, 1, 2, 3, 4, 5, 6]
      .map(
        (i) =>
          `<path fill="var(--${['accent', 'paper', 'ink', 'mid', 'light', 'accent', 'deep'][i]})" d="M${70 + (i % 3) * 7} ${236 - i * 18}h${104 - (i % 2) * 12}v17h-${104 - (i % 2) * 12}z"/>`,
      )
      .join(''),
  },
  {
    words: /\b(open paperback|a book open|closed book)/,
    front: `${thing('book', 78, 184, 100, '--a:var(--ink);--b:var(--mid);--c:var(--paper)')}`,
  },
  {
    words: /\bglass of tea/,
    front: `${fill('paper', 'M172 186h38l-6 56h-26z')}${fill('accent', 'M175 200h32l-4 38h-22z')}${stroke('paper', 4, 'M186 176c-6-10 6-12 0-24M198 176c-6-10 6-12 0-24')}`,
  },
  {
    words: /\btomato plant/,
    front: `${stroke('ink', 5, 'M200 250c2-40-4-70 4-100')}${fill('deep', 'M204 176c-20-10-34-4-40 8 16 8 32 4 40-8zM204 158c14-14 30-12 38-2-12 12-28 14-38 2z')}<g fill="#d9432c"><circle cx="184" cy="214" r="13"/><circle cx="216" cy="200" r="12"/><circle cx="210" cy="232" r="12"/></g>`,
  },
  {
    words: /\btorch\b/,
    front: `${fill('paper', 'M206 172 256 130v110l-50-32z')}${fill('ink', 'M154 180h44v20h-44zM196 172h12v36h-12z')}`,
  },
  {
    words: /\btuberoses|\bflowers/,
    front: `${stroke('deep', 5, 'M128 256 92 176M128 256l-10-92M128 256l20-88M128 256l44-72M128 256 66 206M128 256l66-46')}${[
      [92, 172],
      [118, 160],
      [148, 164],
      [174, 180],
      [66, 202],
      [194, 206],
      [104, 196],
      [154, 200],
      [128, 188],
    ]
      .map(
        ([x, y]) =>
          `<path fill="var(--paper)" transform="translate(${x} ${y})" d="M0-14c5 6 5 8 14 8-6 6-4 8-2 16-8-4-16-4-24 0 2-8 4-10-2-16 9 0 9-2 14-8z"/><circle fill="var(--accent)" cx="${x}" cy="${y}" r="3"/>`,
      )
      .join('')}`,
  },
  {
    words: /\bpaper ticket/,
    front: thing('ticket', 158, 178, 74, '--a:var(--ink);--b:var(--accent);--c:var(--paper)'),
  },
  {
    words: /\bink on her fingers/,
    front: `${fill('skin', 'M168 256c-4-30 0-50 8-70 4-8 12-4 10 4l-2 20 10-28c4-8 12-4 10 4l-6 28 10-18c4-6 12-2 8 6-6 20-12 36-18 54z')}${fill('ink', 'M176 186c4-8 12-4 10 4l-2 8h-11zM194 182c4-8 12-4 10 4l-3 10-10-3z')}`,
  },
]
