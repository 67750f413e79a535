import type { Lettering } from './lettering.ts'

export interface Cover {
  /** What is drawn, in a field of 500 by 700. */
  readonly art: string
  readonly lettering: readonly Lettering[]
}
