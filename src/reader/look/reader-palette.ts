import { luminanceOf } from '../../core/luminance'
import type { ReaderColorTheme, ReaderReadingOptions } from './reading-options'

/** What every surface of the reader is drawn with, as #rrggbb or #rrggbbaa. */
export interface ReaderPalette {
  readonly background: string
  readonly textPrimary: string
  readonly textSecondary: string
  /** Panels, bars and banners. */
  readonly panel: string
  /** Chips and the tracks of sliders. */
  readonly fill: string
  /** What is dragged or raised. */
  readonly thumb: string
  readonly border: string
  /** Cards of notes, footnotes, tables and links. */
  readonly card: string
  readonly accent: string
  readonly cardText: string
  readonly selection: string
}

const ink = '#1a1714'
const paper = '#fbf7f0'

const day = {
  textPrimary: ink,
  // Small print has to be read on the darkest of the sage backgrounds, too.
  textSecondary: '#524a3f',
  border: '#d9c9ae',
  accent: '#b85a28',
  cardText: ink,
}

const themes: Readonly<Record<ReaderColorTheme, Omit<ReaderPalette, 'background'>>> = {
  plain: { ...day, panel: paper, fill: '#eae3d5', thumb: '#ffffff', card: paper, selection: '#b85a283d' },
  paper: { ...day, panel: '#f6efe3', fill: '#ece1cc', thumb: paper, card: '#f6efe3', selection: '#b85a2847' },
  sage: { ...day, panel: paper, fill: '#eae3d5', thumb: '#ffffff', card: '#e4f0e7', selection: '#b85a2838' },
  night: {
    textPrimary: paper,
    textSecondary: '#bcb3a4',
    panel: '#2b2620',
    fill: '#463e34',
    thumb: '#7a6f61',
    border: '#463e34',
    card: '#2b2620',
    accent: '#f0a972',
    cardText: paper,
    selection: '#f0a97252',
  },
}

/** The backgrounds that a theme offers, its own first. */
export const readerThemeBackgrounds: Readonly<Record<ReaderColorTheme, readonly [string, ...string[]]>> = {
  plain: ['#ffffff', paper, '#fdf9f0', '#f6efe3', '#eae3d5'],
  paper: [paper, '#fdf9f0', '#f6efe3', '#fdf1e6', '#faddc0'],
  sage: ['#d3e7d7', '#e4f0e7', '#c6dfcb', '#b9d6bf', '#a9ccb1'],
  night: ['#1a1714', '#0f0d0b', '#221e19', '#2b2620', '#463e34'],
}

export const ReaderPalette = {
  of: ({
    colorTheme,
    backgroundIndex,
  }: Pick<ReaderReadingOptions, 'colorTheme' | 'backgroundIndex'>): ReaderPalette => ({
    background: readerThemeBackgrounds[colorTheme][backgroundIndex] ?? readerThemeBackgrounds[colorTheme][0],
    ...themes[colorTheme],
  }),

  luminance: ({ background }: ReaderPalette): number => luminanceOf(background),

  isDark: (palette: ReaderPalette): boolean => ReaderPalette.luminance(palette) < 0.2,

  /**
   * The palette, and the colours of marks that follow from it, as custom properties for the element that holds the
   * reader. All else names a role (`var(--reader-accent)`), so a change of theme neither renders nor lays out again.
   */
  properties(palette: ReaderPalette): Readonly<Record<`--reader-${string}`, string>> {
    const luminance = ReaderPalette.luminance(palette)
    const isDark = ReaderPalette.isDark(palette)
    const rust = '#8e3f16'
    return {
      '--reader-scheme': isDark ? 'dark' : 'light',
      '--reader-background': palette.background,
      '--reader-text-primary': palette.textPrimary,
      '--reader-text-secondary': palette.textSecondary,
      '--reader-panel': palette.panel,
      '--reader-fill': palette.fill,
      '--reader-thumb': palette.thumb,
      '--reader-border': palette.border,
      '--reader-card': palette.card,
      '--reader-accent': palette.accent,
      '--reader-card-text': palette.cardText,
      '--reader-selection': palette.selection,
      // On a coloured page the accent alone is too weak for a thin line.
      '--reader-term-mark': isDark ? `${palette.accent}de` : luminance < 0.65 ? rust : palette.accent,
      '--reader-note-mark': isDark ? palette.accent : rust,
      '--reader-own-explain-mark': isDark ? '#6fa8dc' : '#2a6eac',
      '--reader-public-explain-mark': '#9c9182',
      '--reader-note-card-shadow': isDark ? '#0f0d0b80' : '#1a171424',
      '--reader-comment-outline': doubledAlpha(palette.selection),
      '--reader-highlight-strength': isDark ? '0.32' : '0.45',
    }
  },
}

const [byDay, byNight] = (['paper', 'night'] as const).map((colorTheme) =>
  ReaderPalette.properties(ReaderPalette.of({ colorTheme, backgroundIndex: 0 })),
)

/** For reading text on the app's own pages: follows the app's theme by itself. */
export const appReaderProperties: Readonly<Record<string, string>> = {
  ...Object.fromEntries(
    Object.entries(byDay!)
      .filter(([, color]) => color.startsWith('#'))
      .map(([name, color]) => [name, `light-dark(${color}, ${byNight![name as `--reader-${string}`]})`]),
  ),
  '--reader-background': 'var(--background)',
  '--reader-text-primary': 'var(--text-primary)',
}

function doubledAlpha(color: string): string {
  const alpha = Math.min(Number.parseInt(color.slice(7), 16) * 2, 255)
  return color.slice(0, 7) + alpha.toString(16).padStart(2, '0')
}
