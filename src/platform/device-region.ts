/** Where the device says it is at home, as in ISO 3166-1; null when it only names a language. */
export function deviceRegion(): string | null {
  const regions = navigator.languages.map((language) => new Intl.Locale(language).region)
  return regions.find((region) => region?.length === 2) ?? null
}

export const deviceTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone
