import { beforeEach, expect, it } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { testHttp } from '../../net/test-http'
import { provideTexts } from '../../text/provide-texts'
import { chapterDisplayNumbers, ReaderWorkDetailResponse, ReaderWorkRating } from './reader-work'
import { ReaderWorkApi } from './reader-work-api'
import { ReaderWorkTrialResponse } from './reader-work-trial'

let api: ReaderWorkApi

beforeEach(async () => {
  await provideTexts('en')
  api = new ReaderWorkApi(testHttp(createLocalServer().fetch))
})

it('reads what the server says of a work', async () => {
  const { id, title } = works().find(({ access }) => access === 'trial')!
  const work = await api.workDetail(id).ask()
  expect(work).toMatchObject({ workId: id, title, accessStatus: 'trial' })
  expect(work.chapters.some(({ chapterId }) => chapterId === work.defaultStartChapterId)).toBe(true)
})

it('lays what a trial says once over each of its chapters, and its end over the last', () => {
  const end = { chapter_id: 'c2', paragraph_index: 0, char_end_offset: 9 }
  const { chapters } = ReaderWorkTrialResponse({
    access_status: 'trial',
    projection_status: 'ready',
    trial_end: end,
    chapters: [
      { chapter_id: 'c1', projection_status: '' },
      { chapter_id: 'c2', source_version: 12 },
    ],
  })
  expect(chapters.map(({ trialEnd, projectionStatus }) => [trialEnd !== null, projectionStatus])).toEqual([
    [false, 'ready'],
    [true, 'ready'],
  ])
  expect([chapters[1]?.sourceVersion, chapters[0]?.accessStatus]).toEqual([12, 'trial'])
})

it('lets a trial be read of which the server says nothing about access', () => {
  const paragraphs = [{ paragraph_id: 'p', body: 'Dawn.' }]
  const { chapters } = ReaderWorkTrialResponse({
    chapters: [{ chapter_id: 'c1', access_status: 'unheard_of', paragraphs }],
  })
  expect(chapters.map(({ isReadable }) => isReadable)).toEqual([true])
})

const chapter = (chapter_id: string, more = {}) => ({ chapter_id, chapter_no: 7, ...more })

it.each([
  ['the first open body chapter of a trial', 'trial', [{ chapter_role: 'preface' }, { locked: true }, {}], 'c2'],
  ['the first open chapter of any role', 'public_free', [{ locked: 'TRUE' }, { chapter_role: 'preface' }, {}], 'c1'],
  ['the first chapter when all are locked', 'public_free', [{ locked: true }, { locked: true }], 'c0'],
])('begins with %s', (_what, access_status, given, expected) => {
  const chapters = given.map((more, index) => chapter(`c${index}`, more))
  expect(ReaderWorkDetailResponse({ access_status, chapters }).defaultStartChapterId).toBe(expected)
})

it('numbers chapters as the directory prints them', () => {
  const numbersOf = (...roles: string[]) => {
    const chapters = roles.map((chapter_role, index) => chapter(`c${index}`, { chapter_role }))
    return [...chapterDisplayNumbers(ReaderWorkDetailResponse({ chapters }).chapters).values()]
  }
  expect([numbersOf('preface', 'body', ' ', 'afterword'), numbersOf('body')]).toEqual([[0, 1, 2, 0], [7]])
})

it('shares stars out in percent', () => {
  const rating = ReaderWorkRating({ distribution: { 5: 1, 1: '2', x: 9 } })
  expect(rating.distributionPercents).toEqual([33, 0, 0, 0, 67])
})
