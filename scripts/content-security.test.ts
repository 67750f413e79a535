import { expect, it } from 'vitest'
import { contentPolicy } from './content-security'

it('lets the app show and copy pictures from the hosts of the build, and from no other', () => {
  const pictures = 'https://covers.example https://*.faces.example'
  const policy = contentPolicy({ VITE_API_BASE_URL: 'https://api.example', VITE_PICTURE_HOSTS: pictures })
  const sourcesOf = (rule: string) => policy.split('; ').find((text) => text.startsWith(`${rule} `))
  expect(sourcesOf('img-src')).toBe(`img-src 'self' blob: data: https://api.example ${pictures}`)
  expect(sourcesOf('connect-src')).toBe(`connect-src 'self' https://api.example ${pictures}`)
})
