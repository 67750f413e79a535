/**
 * A small drawing in a box of 100 by 100, centred on 50 and standing on 96, so that it can be set on a hill, in a frame
 * or in a pattern alike. It names roles, not colours: `a` body, `b` second tone, `c` light, `g` the halo around a light;
 * `la`, `lb`, `lc` are lines in these tones.
 */
export interface Motif {
  /** The English words that call for it. */
  readonly words: string
  readonly drawing: string
  /** Hangs or flies: is placed in the sky, not on the ground. */
  readonly isAloft?: boolean
  /** Floats: is placed on water where there is some. */
  readonly floats?: boolean
}

export type Motifs = Readonly<Record<string, Motif>>
