/** What the app uses of the map of regions. */
declare module '@rapideditor/country-coder' {
  export function iso1A2Code(
    location: [longitude: number, latitude: number],
    options?: { level?: 'country' | 'territory' },
  ): string | null
}
