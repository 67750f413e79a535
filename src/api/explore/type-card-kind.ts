/** The genres that the app knows without asking, each with the server's key of it. */
export const typeCardKeys = {
  mystery: 'mystery',
  sciFi: 'sci_fi',
  fantasy: 'fantasy',
  romance: 'romance',
  literature: 'literary',
  shortStories: 'short_stories',
} as const

export type ExploreTypeCardKind = keyof typeof typeCardKeys

export const typeCardKinds = Object.keys(typeCardKeys) as readonly ExploreTypeCardKind[]
