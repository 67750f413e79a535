import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'

/** Anything behind anything, or anything at a counted place: `* + *`, `> :nth-child(2)`. */
const anySibling = /\*\s*[+~]\s*\*|(^|[\s>]):nth-[^{;]*\{/m

it('names what stands at a place in a list: else the browser restyles every list as a whole when a row comes or goes', () => {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
  const files = ['index.html', ...sources.filter((file) => file.endsWith('.css')).map((file) => `src/${file}`)]
  const slow = files.filter((file) => anySibling.test(readFileSync(file, 'utf8').replace(/\/\*.*?\*\//gs, '')))
  expect(slow).toEqual([])
})
