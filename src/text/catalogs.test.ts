import { readFileSync } from 'node:fs'
import { describe, expect, it } from 'vitest'
import { VarnelFormatText } from './format-text'
import { spokenLanguages } from './i18n-service'
import { VarnelPlural } from './plural'
import type { WantedText } from './text-kinds'
import type { TextGroup } from './texts'

const folder = 'public/assets/i18n'

const modules = import.meta.glob<Record<string, unknown>>(['./groups/**/*.ts', '!**/*.test.ts'], { eager: true })
const isGroup = (it: unknown): it is TextGroup => typeof it === 'function' && 'wanted' in it
const groups = [VarnelFormatText, ...Object.values(modules).flatMap(Object.values).filter(isGroup)]
const all = groups.flatMap((group) => group.wanted)
const wanted = new Map(all.filter(({ key }) => !key.endsWith('*')).map((text) => [text.key, text]))
const open = all.filter(({ key }) => key.endsWith('*')).map(({ key }) => key.slice(0, -1))

function flat(tree: object, prefix = ''): [string, unknown][] {
  return Object.entries(tree).flatMap(([name, value]) =>
    typeof value === 'object' && value !== null ? flat(value, `${prefix}${name}.`) : [[`${prefix}${name}`, value]],
  )
}

function read(tag: string): Map<string, string> {
  const texts = flat(JSON.parse(readFileSync(`${folder}/${tag}.json`, 'utf8')))
  return new Map(texts.map(([key, text]) => [key, String(text)]))
}

const counts = Array.from({ length: 200 }, (_, count) => count)

function pluralForms(tag: string): readonly string[] {
  return [...new Set(counts.map((count) => VarnelPlural.categoryOf(tag, count)))]
}

/** Whether a form stands for one thing alone: in French it is also for none, in Russian for twenty-one. */
const isForOne = (tag: string, form: string) =>
  counts.every((count) => (VarnelPlural.categoryOf(tag, count) === form) === (count === 1))

const placeholders = (text: string) => new Set(Array.from(text.matchAll(/\{(\w+)\}/g), ([, name]) => name!))

function faults(tag: string, texts: ReadonlyMap<string, string>, { key, placeholders: names, countedBy }: WantedText) {
  const forms = countedBy === null ? [''] : pluralForms(tag).map((form) => `.${form}`)
  return forms.flatMap((form) => {
    const text = texts.get(key + form)
    if (text === undefined) return [`${key}${form} is missing`]
    const found = placeholders(text)
    // "Only the first paragraph": a form for one thing may do without its number.
    const needed = names.filter((name) => name !== countedBy || !isForOne(tag, form.slice(1)))
    return [
      ...needed.filter((name) => !found.has(name)).map((name) => `${key}${form} lacks {${name}}`),
      ...[...found].filter((name) => !names.includes(name)).map((name) => `${key}${form} has an unknown {${name}}`),
    ]
  })
}

describe.each(spokenLanguages)('the catalogue of %s', (tag) => {
  const texts = read(tag)
  const found = [...wanted.values()].flatMap((text) => faults(tag, texts, text))

  // Whoever adds a text writes it in every language.
  it('has the texts, with their placeholders and plural forms', () => {
    expect(found).toEqual([])
  })

  it('has no text that no group names', () => {
    const known = new Set(
      [...wanted.values()].flatMap(({ key, countedBy }) =>
        countedBy === null ? [key] : pluralForms(tag).map((form) => `${key}.${form}`),
      ),
    )
    const isKnown = (key: string) => known.has(key) || open.some((place) => key.startsWith(place))
    expect([...texts.keys()].filter((key) => !isKnown(key))).toEqual([])
  })
})

/** How many characters a tab has room for. */
const longestTab: Readonly<Record<string, number>> = { 'zh-Hans': 4, 'zh-Hant': 4, ja: 6, ko: 6 }
/** Languages that end a sentence otherwise, or with a space alone. */
const unstopped = ['th', 'lo', 'km', 'my', 'hi']

describe('the wording', () => {
  const onTabs = /^nav\.|(^|\.)(tabs|modeTabs|sectionTabs|resultTabs)\.|Tab$/

  it.each(spokenLanguages)('of %s follows the house rules', (tag) => {
    const graphemes = new Intl.Segmenter(tag)
    const broken = [...read(tag)].flatMap(([key, text]) => {
      const isShort = [...graphemes.segment(text)].length <= (longestTab[tag] ?? (tag === 'en' ? 10 : 14))
      const isStopping = !unstopped.includes(tag)
      // Whoever ends one sentence with a full stop ends the last one as well; a single sentence goes without.
      const sentences =
        tag.startsWith('zh') || tag === 'ja' ? /[。？]./.test(text) : /[^}][.?] \S|\}\. \p{Lu}/u.test(text)
      const isStopped = /[.。?？:：“”’」…}»)]$/.test(text)
      return [
        ...(/[!！]/.test(text) ? [`${key} shouts`] : []),
        ...(/['"]|\.\.\./.test(text) ? [`${key} has typewriter marks`] : []),
        ...(onTabs.test(key) && !isShort ? [`${key} is too long for a tab`] : []),
        ...(isStopping && sentences && !isStopped ? [`${key} lacks its last full stop`] : []),
        ...(isStopping && !sentences && /[.。]$/.test(text) && !key.startsWith('format.')
          ? [`${key} has a full stop after its only sentence`]
          : []),
      ]
    })
    expect(broken).toEqual([])
  })
})
