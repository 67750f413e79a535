import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'

const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => /\.(css|tsx?)$/.test(file))
const texts = files.map((file) => [file, readFileSync(`src/${file}`, 'utf8')] as const)

const names = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, name]) => name!)

/** Each use of a custom property that should not be, with its file. */
const wrongUses = (pattern: RegExp, isWrong: (name: string) => boolean) =>
  texts.flatMap(([file, text]) =>
    names(text, pattern)
      .filter(isWrong)
      .map((name) => `${name} in ${file}`),
  )

// A misspelt colour is no error to a browser: it shows nothing, or the wrong thing in one of two themes.
it('gives every custom property that a style reads a value somewhere', () => {
  const given = new Set(texts.flatMap(([, text]) => names(text, /(--[\w-]+)['"]?\s*[:,]/g)))
  expect(wrongUses(/var\((--[\w-]+)\s*\)/g, (name) => !given.has(name))).toEqual([])
})

it('lets no component name an option of its own as the theme names a length or colour, which would hide its default', () => {
  const tokens = texts.filter(([file]) => /^ui\/theme\/(colors|tokens)\.css$/.test(file))
  const themed = new Set(tokens.flatMap(([, text]) => names(text, /(--[\w-]+):/g)))
  expect(themed.size).toBeGreaterThan(40)
  expect(wrongUses(/var\((--[\w-]+),/g, (name) => themed.has(name))).toEqual([])
})
