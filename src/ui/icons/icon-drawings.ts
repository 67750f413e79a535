// Every icon stands on a 24 grid and keeps 2.7 clear at its edges. Its outline is drawn with one stroke weight; its active
// drawing is filled, or emphasised where there is nothing to fill. What shows through a filled shape is a true hole, so
// that the icon still reads when it is tinted with a single colour.

/** Path data by how it is painted. `solid` is filled and stroked, so a shape keeps the extent of its outline. */
export interface IconDrawing {
  readonly line?: string
  readonly solid?: string
  readonly bold?: string
  readonly accentLine?: string
  readonly accentSolid?: string
  readonly accentBold?: string
}

const dot = (x: number, y: number, radius: number) =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0Z`

const bell =
  'M12 3.5a6 6 0 0 0-6 6c0 4-1.2 5.4-1.9 6.6a.6.6 0 0 0 .5.9h14.8a.6.6 0 0 0 .5-.9C19.2 14.9 18 13.5 18 9.5a6 6 0 0 0-6-6Z'
const bookmark =
  'M8 3.75h8a2 2 0 0 1 2 2v13.6a.6.6 0 0 1-.95.5L12 16.25l-5.05 3.6A.6.6 0 0 1 6 19.35V5.75a2 2 0 0 1 2-2Z'
const camera =
  'M5.5 7h2.2l1.3-2a1 1 0 0 1 .85-.45h4.3A1 1 0 0 1 15 5l1.3 2h2.2a2 2 0 0 1 2 2v8.25a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2V9a2 2 0 0 1 2-2Z'
const circle = dot(12, 12, 8.5)
const bubble =
  'M12 3.75c4.9 0 8.75 3.35 8.75 7.6S16.9 18.95 12 18.95c-.9 0-1.75-.1-2.55-.3L5.5 20.35a.4.4 0 0 1-.55-.45l.65-3.25C4.15 15.25 3.25 13.4 3.25 11.35c0-4.25 3.85-7.6 8.75-7.6Z'
const boxBubble =
  'M6 4.25h12a2.5 2.5 0 0 1 2.5 2.5v8a2.5 2.5 0 0 1-2.5 2.5h-5.5l-4.3 3.3a.5.5 0 0 1-.8-.4v-2.9H6a2.5 2.5 0 0 1-2.5-2.5v-8A2.5 2.5 0 0 1 6 4.25Z'
const eye = 'M2.9 12C4.6 8.3 8 5.9 12 5.9s7.4 2.4 9.1 6.1c-1.7 3.7-5.1 6.1-9.1 6.1S4.6 15.7 2.9 12Z'
const flag = 'M5.75 4.75c2.1-1.2 4.2-1.2 6.3 0s4.1 1.2 6.2.1v8.9c-2.1 1.1-4.1 1.1-6.2-.1s-4.2-1.2-6.3 0Z'
const flame =
  'M12.6 3.25c.4 3.3 5.9 5.6 5.9 10.9a6.5 6.5 0 0 1-13 0c0-2.5 1.2-4.3 2.5-5.5.2 1.5.8 2.5 1.9 3.1C9.6 8.4 10.5 5 12.6 3.25Z'
const heart = 'M12 20C8.2 17.1 3.5 13.6 3.5 9.2A4.6 4.6 0 0 1 12 6.8a4.6 4.6 0 0 1 8.5 2.4C20.5 13.6 15.8 17.1 12 20Z'
const home = 'M4.25 10.7 11.35 4.35a1 1 0 0 1 1.3 0L19.75 10.7V18.25a2 2 0 0 1-2 2H6.25a2 2 0 0 1-2-2Z'
const frame =
  'M5.75 4.5h12.5a2.25 2.25 0 0 1 2.25 2.25v10.5a2.25 2.25 0 0 1-2.25 2.25H5.75A2.25 2.25 0 0 1 3.5 17.25V6.75A2.25 2.25 0 0 1 5.75 4.5Z'
const moon = 'M19.9 14.6A8.25 8.25 0 1 1 9.4 4.1a6.7 6.7 0 0 0 10.5 10.5Z'
const sheet = 'M7 3.5h6.9L19 8.6V18.5a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2V5.5a2 2 0 0 1 2-2Z'
const pencil = 'M4.25 19.75l.9-4.1L15.9 4.9a1.9 1.9 0 0 1 2.7 0l.5.5a1.9 1.9 0 0 1 0 2.7L8.35 18.85Z'
const gear =
  'M10.02 5.6L10.29 3.57A8.6 8.6 0 0 1 13.71 3.57L13.98 5.6A6.7 6.7 0 0 1 15.13 6.07L16.75 4.83A8.6 8.6 0 0 1 19.17 7.25L17.93 8.87A6.7 6.7 0 0 1 18.4 10.02L20.43 10.29A8.6 8.6 0 0 1 20.43 13.71L18.4 13.98A6.7 6.7 0 0 1 17.93 15.13L19.17 16.75A8.6 8.6 0 0 1 16.75 19.17L15.13 17.93A6.7 6.7 0 0 1 13.98 18.4L13.71 20.43A8.6 8.6 0 0 1 10.29 20.43L10.02 18.4A6.7 6.7 0 0 1 8.87 17.93L7.25 19.17A8.6 8.6 0 0 1 4.83 16.75L6.07 15.13A6.7 6.7 0 0 1 5.6 13.98L3.57 13.71A8.6 8.6 0 0 1 3.57 10.29L5.6 10.02A6.7 6.7 0 0 1 6.07 8.87L4.83 7.25A8.6 8.6 0 0 1 7.25 4.83L8.87 6.07A6.7 6.7 0 0 1 10.02 5.6Z'
const star = 'M12 3.8L14.41 9.38L20.46 9.95L15.9 13.97L17.23 19.9L12 16.8L6.77 19.9L8.1 13.97L3.54 9.95L9.59 9.38Z'
const badge =
  'M9.09 4.98A3.5 3.5 0 0 1 14.91 4.98A3.5 3.5 0 0 1 19.02 9.09A3.5 3.5 0 0 1 19.02 14.91A3.5 3.5 0 0 1 14.91 19.02A3.5 3.5 0 0 1 9.09 19.02A3.5 3.5 0 0 1 4.98 14.91A3.5 3.5 0 0 1 4.98 9.09A3.5 3.5 0 0 1 9.09 4.98Z'
const rays =
  'M12 2.75v1.5M12 19.75v1.5M21.25 12h-1.5M4.25 12h-1.5M18.54 5.46l-1.06 1.06M6.52 17.48l-1.06 1.06M18.54 18.54l-1.06-1.06M6.52 6.52 5.46 5.46'
const back = 'M19.5 12H4.75M11 5.5 4.5 12l6.5 6.5'
const chevron = 'M9 5l7 7-7 7'
const check = 'M4.75 12.75l4.75 4.5L19.25 7'
const close = 'M6 6l12 12M18 6 6 18'
const plus = 'M12 5v14M5 12h14'
const shoulders = 'M4.5 20.25a7.5 7.5 0 0 1 15 0'
const bust = 'M4.5 19.75c0-3.2 3.3-5.6 7.5-5.6s7.5 2.4 7.5 5.6a.5.5 0 0 1-.5.5H5a.5.5 0 0 1-.5-.5Z'
const share = 'M12 14.5V3.5M7.75 7.5 12 3.5l4.25 4'
const tray = 'M7.25 10.75H6.5a2 2 0 0 0-2 2v5.5a2 2 0 0 0 2 2h11a2 2 0 0 0 2-2v-5.5a2 2 0 0 0-2-2h-.75'
const needle = 'M16 8l-2.3 5.7L8 16l2.3-5.7Z'
const loop = 'M20.3 13.2A8.4 8.4 0 1 1 18.3 6.4L20.25 8.5M20.25 4v4.5h-4.5'
const letter = 'M8.5 15.75 12 7.75l3.5 8M9.75 13.25h4.5'
const clapper = 'M9.75 20a2.4 2.4 0 0 0 4.5 0'
const pole = 'M5.75 3.75v16.75'
const openSheet = 'M12 4H6a2 2 0 0 0-2 2v12a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2v-6'
const smallPencil = 'M8.75 15.25l.6-2.9 8.25-8.25a1.35 1.35 0 0 1 1.9 0l.4.4a1.35 1.35 0 0 1 0 1.9l-8.25 8.25Z'
const triangle = 'M7.5 5.1v13.8a.75.75 0 0 0 1.15.63l10.6-6.9a.75.75 0 0 0 0-1.26L8.65 4.47A.75.75 0 0 0 7.5 5.1Z'
const largeSparkle =
  'M12 3.25C12.96 9.2 14.8 11.04 20.75 12C14.8 12.96 12.96 14.8 12 20.75C11.04 14.8 9.2 12.96 3.25 12C9.2 11.04 11.04 9.2 12 3.25Z'
const leftSparkle =
  'M10.5 5.5C11.32 10.6 12.9 12.18 18 13C12.9 13.82 11.32 15.4 10.5 20.5C9.68 15.4 8.1 13.82 3 13C8.1 12.18 9.68 10.6 10.5 5.5Z'
const tinySparkle =
  'M18.75 3.15C18.98 4.58 19.42 5.02 20.85 5.25C19.42 5.48 18.98 5.92 18.75 7.35C18.52 5.92 18.08 5.48 16.65 5.25C18.08 5.02 18.52 4.58 18.75 3.15Z'
const frontCard = 'M10.5 8.5h7.5a2 2 0 0 1 2 2V18a2 2 0 0 1-2 2h-7.5a2 2 0 0 1-2-2v-7.5a2 2 0 0 1 2-2Z'
const textLines = 'M4 5.5h16M4 11h8M4 16.5h5'
const tick = 'M12.5 16.75l2.75 2.75L20.5 13.5'
const bowl = 'M6.75 4v6.75a5.25 5.25 0 0 0 10.5 0V4'
const rule = 'M5.5 20h13'

/** The outline and the active drawing of each icon. */
export const iconDrawings = {
  back: [{ line: back }, { bold: back }],
  bell: [{ line: bell + clapper }, { accentSolid: bell, line: clapper }],
  bookmark: [{ line: bookmark }, { accentSolid: bookmark }],
  camera: [{ line: camera + dot(12, 13, 3.4) }, { accentSolid: camera + dot(12, 13, 4.2), solid: dot(12, 13, 1.2) }],
  check: [{ line: check }, { accentBold: check }],
  chevronRight: [{ line: chevron }, { bold: chevron }],
  clock: [
    { line: `${circle}M12 7v5.25l3.5 2` },
    {
      accentSolid:
        circle +
        'M13.55 7L13.55 11.35L16.27 12.9A1.55 1.55 0 0 1 14.73 15.6L11.23 13.6A1.55 1.55 0 0 1 10.45 12.25L10.45 7A1.55 1.55 0 0 1 13.55 7Z',
    },
  ],
  close: [{ line: close }, { bold: close }],
  comment: [{ line: bubble }, { accentSolid: bubble }],
  compass: [{ line: circle + needle }, { accentSolid: `${circle}M17.3 6.7l-3.5 7.1-7.1 3.5 3.5-7.1Z` }],
  copy: [
    { line: `${frontCard}M5.5 15.5A1.75 1.75 0 0 1 4 13.75V6a2 2 0 0 1 2-2h7.75a1.75 1.75 0 0 1 1.75 1.5` },
    { accentSolid: frontCard, line: 'M5.1 15.3A1.75 1.75 0 0 1 4 13.6V6a2 2 0 0 1 2-2h7.6a1.75 1.75 0 0 1 1.7 1.1' },
  ],
  correction: [{ line: textLines + tick }, { line: textLines, accentBold: tick }],
  edit: [
    { line: `${pencil}M13.7 7.1l3.2 3.2` },
    {
      accentSolid: 'M4.25 19.75l.9-4.1L12.6 8.2l3.2 3.2L8.35 18.85Z',
      solid: 'M14.9 5.9l1-1a1.9 1.9 0 0 1 2.7 0l.5.5a1.9 1.9 0 0 1 0 2.7l-1 1Z',
    },
  ],
  eye: [{ line: eye + dot(12, 12, 2.9) }, { accentSolid: eye + dot(12, 12, 3.9), solid: dot(12, 12, 1) }],
  flag: [{ line: flag + pole }, { accentSolid: flag, line: pole }],
  flame: [{ line: flame }, { accentSolid: flame }],
  globe: [
    {
      line:
        circle +
        'M3.9 9.25h16.2M3.9 14.75h16.2M12 3.5c-2.4 2.3-3.6 5.1-3.6 8.5s1.2 6.2 3.6 8.5c2.4-2.3 3.6-5.1 3.6-8.5S14.4 5.8 12 3.5Z',
    },
    {
      accentSolid:
        'M8.8 4.13A8.5 8.5 0 0 0 3.64 10.45H6.91A5.15 10.05 0 0 1 8.8 4.13ZM8.8 19.87A8.5 8.5 0 0 1 3.64 13.55H6.91A5.15 10.05 0 0 0 8.8 19.87ZM15.2 4.13A8.5 8.5 0 0 1 20.36 10.45H17.09A5.15 10.05 0 0 0 15.2 4.13ZM15.2 19.87A8.5 8.5 0 0 0 20.36 13.55H17.09A5.15 10.05 0 0 1 15.2 19.87ZM10 10.45A2.05 6.95 0 0 1 14 10.45ZM10 13.55A2.05 6.95 0 0 0 14 13.55Z',
    },
  ],
  heart: [{ line: heart }, { accentSolid: heart }],
  home: [
    { line: `${home}M9.5 20v-5a1 1 0 0 1 1-1h3a1 1 0 0 1 1 1v5` },
    {
      accentSolid:
        'M4.25 10.7 11.35 4.35a1 1 0 0 1 1.3 0L19.75 10.7V18.25a2 2 0 0 1-2 2H14.4V15.2a1 1 0 0 0-1-1h-2.8a1 1 0 0 0-1 1V20.25H6.25a2 2 0 0 1-2-2Z',
    },
  ],
  image: [
    { line: `${frame + dot(8.4, 9.2, 1.2)}M4 16.5l4-3.5 3 2.5 4.25-4.5 5 5` },
    {
      accentSolid: `${frame + dot(8.4, 8.9, 2.1)}M5.2 17.4l3.7-4.9a.6.6 0 0 1 .95 0l1.75 2.3 3-3.8a.6.6 0 0 1 .95 0l3.55 6.4Z`,
    },
  ],
  library: [
    { line: 'M3.25 4.25h4.25v15.5H3.25ZM7.5 7.25h4.25v12.5H7.5ZM13.4 5.9l3.9-1 3.6 14.1-3.9 1Z' },
    { accentSolid: 'M3.5 4.5h2.2v15.25H3.5ZM8.8 7.5h2.2v12.25H8.8ZM13.9 6.1l2.7-.7 3.5 13.6-2.7.7Z' },
  ],
  moon: [{ line: moon }, { accentSolid: moon }],
  more: [
    { solid: dot(5, 12, 0.85) + dot(12, 12, 0.85) + dot(19, 12, 0.85) },
    { solid: dot(5, 12, 1.3) + dot(12, 12, 1.3) + dot(19, 12, 1.3) },
  ],
  note: [
    { line: `${sheet}M13.5 3.75V9h5.25M8.5 12.75h7M8.5 16.25h4.5` },
    {
      accentSolid:
        sheet +
        'M8.75 10.45L15.25 10.45A1.55 1.55 0 0 1 15.25 13.55L8.75 13.55A1.55 1.55 0 0 1 8.75 10.45ZM8.75 14.45L12.75 14.45A1.55 1.55 0 0 1 12.75 17.55L8.75 17.55A1.55 1.55 0 0 1 8.75 14.45Z',
    },
  ],
  noteEdit: [{ line: openSheet + smallPencil }, { line: openSheet, accentSolid: smallPencil }],
  paragraphComment: [
    { line: `${boxBubble}M7.75 9h8.5M7.75 12.75h5` },
    {
      accentSolid:
        boxBubble +
        'M7.75 7.45L16.25 7.45A1.55 1.55 0 0 1 16.25 10.55L7.75 10.55A1.55 1.55 0 0 1 7.75 7.45ZM7.75 11.2L12.75 11.2A1.55 1.55 0 0 1 12.75 14.3L7.75 14.3A1.55 1.55 0 0 1 7.75 11.2Z',
    },
  ],
  play: [{ line: triangle }, { accentSolid: triangle }],
  plus: [{ line: plus }, { bold: plus }],
  retranslate: [{ line: loop + letter }, { line: loop, accentBold: 'M8.2 16 12 7.5l3.8 8.5M9.6 13.3h4.8' }],
  search: [
    { line: `${dot(10.75, 10.75, 6.75)}M15.75 15.75 20.25 20.25` },
    { bold: dot(10.75, 10.75, 6.6), accentBold: 'M15.75 15.75 20 20' },
  ],
  settings: [{ line: gear + dot(12, 12, 2.6) }, { accentSolid: gear + dot(12, 12, 3.4) }],
  share: [{ line: share + tray }, { line: tray, accentBold: share }],
  sparkle: [{ line: leftSparkle, solid: tinySparkle }, { accentSolid: leftSparkle + tinySparkle }],
  sparkleOutline: [{ line: largeSparkle }, { accentSolid: largeSparkle }],
  star: [{ line: star }, { accentSolid: star }],
  sun: [{ line: dot(12, 12, 4) + rays }, { accentSolid: dot(12, 12, 4), line: rays }],
  underline: [{ line: bowl + rule }, { line: bowl, accentBold: rule }],
  user: [{ line: dot(12, 8, 4) + shoulders }, { accentSolid: dot(12, 7.5, 3.5) + bust }],
  verified: [
    { accentLine: `${badge}M8.5 12.25l2.5 2.5 4.5-5` },
    {
      accentSolid:
        badge +
        'M9.6 11.15L10.94 12.5L14.35 8.71A1.55 1.55 0 0 1 16.65 10.79L12.15 15.79A1.55 1.55 0 0 1 9.9 15.85L7.4 13.35A1.55 1.55 0 0 1 9.6 11.15Z',
    },
  ],
  wallet: [
    {
      line: 'M18 8V6.25a1.75 1.75 0 0 0-1.75-1.75H5.75a2.25 2.25 0 0 0-2.25 2.25v10.5a2.25 2.25 0 0 0 2.25 2.25h12.5a2 2 0 0 0 2-2V10a2 2 0 0 0-2-2H6',
      solid: dot(16.4, 13.75, 0.5),
    },
    {
      accentSolid: `M5.5 9.25h12.75a2 2 0 0 1 2 2v6.25a2 2 0 0 1-2 2H5.5a2 2 0 0 1-2-2v-6.25a2 2 0 0 1 2-2Z${dot(16.2, 14.4, 2)}`,
      line: 'M5.5 5.25h12',
    },
  ],
} as const satisfies Record<string, readonly [outline: IconDrawing, active: IconDrawing]>
