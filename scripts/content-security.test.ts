/*
 * Builds one policy from made-up settings and compares two of its rules word for word, so the
 * order of the sources counts as much as their presence; of the catalog's address only the origin
 * may remain.
 */
import { expect, it } from 'vitest'
import { contentPolicy } from './content-security'

it('lets the app fetch pictures and typefaces from the hosts of the build, and from no other', () => {
  const pictures = 'https://covers.example https://*.faces.example'
  const policy = contentPolicy({
    VITE_API_BASE_URL: 'https://api.example',
    VITE_PICTURE_HOSTS: pictures,
    VITE_FONT_CATALOG: 'https://fonts.example/fonts/catalog-v1.json',
  })
  const sourcesOf = (rule: string) => policy.split('; ').find((text) => text.startsWith(`${rule} `))
  expect(sourcesOf('img-src')).toBe(`img-src 'self' blob: data: https://api.example ${pictures}`)
  expect(sourcesOf('connect-src')).toBe(`connect-src 'self' https://api.example ${pictures} https://fonts.example`)
})
