import { expect, it } from 'vitest'
import { ReaderAccessStatus } from '../../src/api/reader/chapter/chapter-access'
import { ReaderChapterResponse } from '../../src/api/reader/chapter/chapter-response'
import { createLocalServer } from '../local-server'
import { askAs } from '../test-client'
import { discussionStates, firstBooklists } from './booklists'
import { firstEssays } from './essays'
import { namesIn, pathOf, textOf } from './files'
import { chapterOf, hiddenWorks, works } from './library'
import { readMedia } from './media'
import { people } from './people'
import { isKnown } from './reception'
import { axes, taxonomy } from './taxonomy'
import type { Work } from './work'

const words = {
  status: ['completed', 'serializing', 'hiatus'],
  access: [
    'free',
    'public_domain',
    'free_window',
    'trial',
    'coins_chapter',
    'coins_work',
    'subscription',
    'ads',
    'withdrawn',
  ],
  attribution: [undefined, 'claimed', 'unclaimed', 'pending'],
  mood: ['dawn', 'day', 'dusk', 'night', 'winter', 'summer', 'inner'],
}
const fields = [
  ...[
    'title',
    'subtitle',
    'original_title',
    'other_titles',
    'edition',
    'author',
    'published_by',
    'language',
    'summary',
    'genres',
    'tags',
    'status',
  ],
  ...['access', 'free_chapters', 'free_characters', 'price', 'attribution', 'source', 'translations', 'translated'],
  ...['endorsement', 'series', 'volumes', 'author_notes', 'cover', 'made', 'renown', 'standing', 'decision'],
]
const prices: Readonly<Record<string, readonly [number, number]>> = { coins_chapter: [5, 99], coins_work: [49, 999] }

/** What a writer would have to mend in the file of a work. */
function faultsOf(work: Work): readonly string[] {
  const { name, id: _id, chapters, translatedInto: _, ...file } = work
  const cover = file.cover as { readonly idea?: string; readonly mood?: string } | 'none' | undefined
  const [lowest, highest] = prices[file.access] ?? [0, Number.POSITIVE_INFINITY]
  const { categories, ...tagNames } = taxonomy()
  const rules: Readonly<Record<string, boolean>> = {
    'has a field that nobody knows': Object.keys(file).every((field) => fields.includes(field)),
    'lacks title, author or summary': [file.title, file.author, file.summary].every(
      (text) => typeof text === 'string' && text !== '',
    ),
    'has a language that is no language tag': Intl.getCanonicalLocales(file.language)[0] === file.language,
    'has other than 1 or 2 known genres':
      file.genres.length > 0 && file.genres.length < 3 && file.genres.every((it) => it in categories),
    'has unknown tags': axes.every((axis) => [file.tags[axis] ?? []].flat().every((tag) => tag in tagNames[axis])),
    'has other than 1 to 3 content tags': file.tags.content.length > 0 && file.tags.content.length < 4,
    'has a domain without "knowledge"': !file.tags.domain?.length || file.tags.content.includes('knowledge'),
    'has an unknown status': words.status.includes(file.status),
    'has an unknown access': words.access.includes(file.access),
    'has an unknown attribution': words.attribution.includes(file.attribution),
    'has a price out of bounds': !prices[file.access] || (file.price! >= lowest && file.price! <= highest),
    'has no idea of its cover': cover === 'none' || (!!cover?.idea && words.mood.includes(cover.mood!)),
    'has no chapters': chapters().length > 0,
    'counts its chapters wrongly': chapters().every(({ no }, index) => no === index + 1),
    'has a chapter without text':
      file.made !== undefined || chapters().every(({ read }) => !!read()?.paragraphs.length),
  }
  return Object.entries(rules).flatMap(([fault, holds]) => (holds ? [] : `${name} ${fault}`))
}

it('holds works that can all be served as they are written', () => {
  expect([...works(), ...hiddenWorks()].flatMap(faultsOf)).toEqual([])
  const folders = namesIn('works').filter((name) => namesIn('works', name).includes('work.yaml'))
  const known = works().filter(isKnown)
  expect([...known, ...hiddenWorks()].map(({ name }) => name).sort()).toEqual(folders)
})

it('holds no text in a form that the reader would show as it stands', () => {
  const chapters = works().flatMap(({ name }) =>
    namesIn('works', name, 'chapters').map((file) => [name, file] as const),
  )
  const odd = chapters.filter(([name, file]) => {
    const text = textOf('works', name, 'chapters', file)
    return !/^# \S/.test(text) || /^(#|>|- |\d+\. )|<\w|\]\(|__|`/m.test(text.slice(text.indexOf('\n')))
  })
  expect(odd.map((place) => pathOf('works', place[0], 'chapters', place[1]))).toEqual([])
})

it('knows everybody whom its works and people name', () => {
  const slugs = people().map(({ slug }) => slug)
  const named = works().flatMap(({ published_by }) => published_by ?? [])
  expect(named.filter((slug) => !slugs.includes(slug))).toEqual([])
})

it('has every picture that an essay names', () => {
  const named = namesIn('essays').flatMap((file) => textOf('essays', file).match(/^ *\[[a-z0-9-]+\]$/gm) ?? [])
  const shown = firstEssays().flatMap(({ blocks }) => blocks.flatMap((it) => (it.type === 'image' ? it.imageId : [])))
  expect(shown.length).toBe(named.length)
  expect(shown.filter((id) => !readMedia('covers', id) && !readMedia('photos', id))).toEqual([])
})

it('gives nothing the id of anything else', () => {
  const ids = [
    ...works().flatMap((work) => [work.id, ...work.chapters().map(({ id }) => id)]),
    ...people().map(({ id }) => id),
  ]
  expect(new Set(ids).size).toBe(ids.length)
})

it('lets a guest begin every work that is not withdrawn', async () => {
  const { fetch } = createLocalServer()
  const get = async (path: string) => {
    const answer = await fetch(new Request(`https://api.example/api/v1/reader/${path}`))
    return { status: answer.status, json: await answer.json() }
  }
  for (const { id, access, chapters } of works()) {
    const { status, json } = await get(`works/${id}`)
    expect([status, json.chapters?.length]).toEqual(
      access === 'withdrawn' ? [451, undefined] : [200, chapters().length],
    )
    if (status !== 200 || json.access_status === 'entitlement_required') continue
    const chapter = ReaderChapterResponse((await get(`chapters/${json.chapters[0].chapter_id}`)).json)
    expect([chapter.workId, chapter.isReadable]).toEqual([id, true])
  }
})

it('shows a reader every way in which a chapter may be open or closed', async () => {
  const ask = askAs(createLocalServer(), 'lin-wan')
  const chapters = works().flatMap(({ access, chapters }) => (access === 'withdrawn' ? [] : chapters().slice(0, 5)))
  const answers = await Promise.all(chapters.map(({ id }) => ask('GET', `reader/chapters/${id}`)))
  const { unknown: _, ...statuses } = ReaderAccessStatus
  expect(new Set(answers.map(({ json }) => json.access_status))).toEqual(new Set(Object.values(statuses)))
})

it('is large and varied enough to judge a screen by', () => {
  const written = works().filter(isKnown)
  const inLanguage = (language: string) => written.filter((work) => work.language.startsWith(language)).length
  const chapters = written.map((work) => work.chapters().length)
  const lists = firstBooklists()
  expect(written.length).toBeGreaterThanOrEqual(60)
  expect(inLanguage('zh') / written.length).toBeGreaterThan(0.4)
  expect(inLanguage('en') / written.length).toBeGreaterThan(0.18)
  const genres = new Set(written.flatMap((work) => work.genres))
  expect(Object.keys(taxonomy().categories).filter((key) => !genres.has(key))).toEqual(['travel'])
  expect(Math.max(...chapters)).toBe(5000)
  expect([people().length, lists.length, firstEssays().length >= 30]).toEqual([25, 25, true])
  expect(Math.max(...lists.map(({ books }) => books.length))).toBe(300)
  expect(new Set(lists.map(({ discussion }) => discussion))).toEqual(new Set(discussionStates))
  const long = chapterOf('everything-in-the-house-1')?.entry.read()?.paragraphs ?? []
  expect(long.reduce((sum, { body }) => sum + body.length, 0)).toBeGreaterThan(100_000)
})

it.each(['zh-Hans', 'en'])(
  'leads new readers in %s from the first openings of home on into the works',
  async (locale) => {
    const ask = askAs(createLocalServer(), null)
    const { json } = await ask('GET', `reader/home?locale=${locale}`)
    for (const { work_id, title } of json.works.slice(0, 8)) {
      const { json: opening } = await ask('GET', `reader/works/${work_id}/trial?locale=${locale}`)
      const next = opening.next_anchor && (await ask('GET', `reader/chapters/${opening.next_anchor.chapter_id}`))
      expect([title, next?.json.paragraphs?.length > 0]).toEqual([title, true])
    }
  },
)
