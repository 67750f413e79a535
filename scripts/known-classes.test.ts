import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, it } from 'vitest'

const stylesheet = /import (\w+) from '(\.[^']+\.module\.css)'/g

it('takes from a stylesheet only classes that are in it: types let any name pass', () => {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => /\.tsx?$/.test(file))
  const unknown = sources.flatMap((file) => {
    const source = readFileSync(join('src', file), 'utf8')
    return [...source.matchAll(stylesheet)].flatMap(([, name, path]) => {
      const styles = readFileSync(join('src', dirname(file), path!), 'utf8')
      const taken = source.matchAll(new RegExp(`(?<![\\w./-])${name}\\.(\\w+)`, 'g'))
      return Array.from(taken, ([, word]) => word!)
        .filter((word) => !new RegExp(`\\.${word}\\b`).test(styles))
        .map((word) => `${file}: ${name}.${word}`)
    })
  })
  expect(unknown).toEqual([])
})
