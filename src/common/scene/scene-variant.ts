/** The evening and the desk, filmed for one shape of screen. */
export interface SceneVariant {
  readonly name: 'phone' | 'tablet' | 'landscape'
  readonly width: number
  readonly height: number
  /** What of it stays in view where the screen has another shape: from 0 for the left edge to 1 for the right one. */
  readonly focus: number
}

const variants: readonly SceneVariant[] = [
  { name: 'phone', width: 1080, height: 2338, focus: 0.5 },
  { name: 'tablet', width: 1200, height: 1600, focus: 0.5 },
  { name: 'landscape', width: 1600, height: 900, focus: 0 },
]

/** The variant whose shape is nearest to that of a screen. */
export function variantFor(width: number, height: number): SceneVariant {
  const distance = (variant: SceneVariant) => Math.abs(Math.log((width / height / variant.width) * variant.height))
  return variants.reduce((best, other) => (distance(other) < distance(best) ? other : best))
}

const folder = 'assets/videos'

export const eveningPath = ({ name }: SceneVariant, kind: 'mp4' | 'jpg') => `${folder}/login_scene_${name}.${kind}`

/** A file of the film that leads from the evening to the desk and into the phone. */
export const filmPath = ({ name }: SceneVariant, file: string) =>
  `${folder}/onboarding_${name === 'phone' ? '' : `${name}_`}${file}`

/** The code of a language as it stands in names of files. */
export const fileCode = (code: string) => code.toLowerCase().replaceAll('-', '_')
