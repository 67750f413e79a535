import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'

const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => /\.(css|tsx?)$/.test(file))
const texts = files.map((file) => [file, readFileSync(`src/${file}`, 'utf8')] as const)

const names = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, name]) => name!)

// A misspelt colour is no error to a browser: it shows nothing, or the wrong thing in one of two themes.
it('gives every custom property that a style reads a value somewhere', () => {
  const given = new Set(texts.flatMap(([, text]) => names(text, /(--[\w-]+)['"]?\s*[:,]/g)))
  const missing = texts.flatMap(([file, text]) =>
    names(text, /var\((--[\w-]+)\s*\)/g)
      .filter((name) => !given.has(name))
      .map((name) => `${name} in ${file}`),
  )
  expect(missing).toEqual([])
})
