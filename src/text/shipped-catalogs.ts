/** The languages that have a catalogue. Only the names of the files are taken into the build, not what is in them. */
export const shippedCatalogs: readonly string[] = Object.keys(import.meta.glob('/public/assets/i18n/*.json')).map(
  (path) => path.replace(/^.*\/|\.json$/g, ''),
)
