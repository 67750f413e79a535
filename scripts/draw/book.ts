import type { Chance } from './chance.ts'
import type { Lettering } from './lettering.ts'
import type { Motif } from './motifs/motif.ts'
import type { Mood, Palette } from './palettes.ts'

export interface PageDrawing {
  readonly drawing: string
  readonly titleAt: 'top' | 'bottom' | 'left' | 'right'
  /** How tall its place for the title is. */
  readonly titleRoom?: number
  readonly titleColor: keyof Palette
  readonly authorColor: keyof Palette
}

/** A work as its cover needs it. */
export interface Book {
  readonly title: string
  readonly author: string
  readonly language: string
  readonly idea: string
  readonly mood: Mood
  readonly palette: Palette
  /** The motifs of its idea; never none. */
  readonly motifs: readonly [Motif, ...Motif[]]
  readonly chance: Chance
  /** A drawing of its own that fills the page. */
  readonly page?: PageDrawing
}

export interface Cover {
  /** What is drawn, in a field of 500 by 700. */
  readonly art: string
  readonly lettering: readonly Lettering[]
}
