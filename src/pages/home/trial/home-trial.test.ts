import { beforeEach, expect, it, vi } from 'vitest'
import { ReaderWorkCardResponse } from '../../../api/works/reader-work'
import { Latest } from '../../../core/latest'
import { linesOfText, testMetrics } from '../../../reader/engine/pagination/test-chapter'
import { startReaderDevice } from '../../../reader/session/test-reader'
import { HomeTrial } from './home-trial'

vi.mock('../../../platform/screen', async (load) => ({
  ...(await load<typeof import('../../../platform/screen')>()),
  windowSize: { width: { value: 390 }, height: { value: 844 } },
}))
vi.spyOn(console, 'warn').mockImplementation(() => {})
const answer = { chapters: [{ chapter_id: 'c1', paragraphs: [{ paragraph_id: 'p', body: linesOfText(60) }] }] }
const card = (fields: object = {}) =>
  ReaderWorkCardResponse({ work_id: 'w', chapters: [{ chapter_id: 'c1' }], summary: linesOfText(2), ...fields })

function openTrial(work: ReaderWorkCardResponse) {
  const loads = new Latest({ isClosed: false })
  const trial = new HomeTrial(work, { loads, rest: async () => {}, isInView: () => true })
  trial.layOutFor(testMetrics({ pageHeight: 500, firstPageHeight: 500 }))
  return trial
}

let asked: string[]
/** Of the server's answer to who asks for the opening; the first chapter alone can always be had. */
let status: number
let answerNow: object
beforeEach(async () => {
  asked = []
  status = 200
  answerNow = answer
  await startReaderDevice(async ({ url }) => {
    asked.push(url)
    if (url.includes('/chapters/')) return Response.json(answer.chapters[0])
    return Response.json(status === 200 ? answerNow : {}, { status })
  })
})

it('makes room for a longer summary, such as one in another language', async () => {
  const trial = openTrial(card())
  await trial.ensure()
  await vi.waitFor(() => expect(trial.isCounted.value).toBe(true))
  const endOfFirst = () => trial.pages.pageAt(0)?.paragraphs[0]?.end ?? 0
  const before = endOfFirst()
  trial.describe(card({ summary: linesOfText(4) }))
  await vi.waitFor(() => expect(endOfFirst()).toBeLessThan(before))
})

it('asks for nothing where a work has no chapter, and says that there is nothing to read', async () => {
  const trial = openTrial(card({ chapters: [{ chapter_id: '' }] }))
  await trial.ensure()
  await trial.recheck()
  expect([asked, trial.lacksText.value, trial.hasFailed.value]).toEqual([[], 'empty', false])
})

it('shows the first chapter of a work that has no opening of its own', async () => {
  status = 404
  const trial = openTrial(card())
  await trial.ensure()
  expect([trial.chapterAt('c1')?.paragraphs.length, trial.hasFailed.value]).toEqual([1, false])
})

it.each([
  [500, 'keeps', true],
  [403, 'lets go', false],
  [451, 'lets go', false],
])('after a %i %s the text that was there', async (refusal, _does, isThere) => {
  const trial = openTrial(card())
  await trial.ensure()
  status = refusal
  await trial.recheck()
  expect([trial.chapterAt('c1') !== null, trial.hasFailed.value]).toEqual([isThere, !isThere])
})

it('drops an opening that was on its way when another language was chosen, and asks anew', async () => {
  const trial = openTrial(card())
  const first = trial.ensure()
  trial.forget()
  await first
  expect(trial.chapterAt('c1')).toBeNull()
  await trial.ensure()
  expect([trial.chapterAt('c1') !== null, asked.length]).toEqual([true, 2])
})

it('doesn’t call a text empty that the reader may not have', async () => {
  answerNow = { access_status: 'entitlement_required', chapters: [{ chapter_id: 'c1' }] }
  const trial = openTrial(card())
  await trial.ensure()
  expect([trial.lacksText.value, trial.hasFailed.value]).toEqual([null, true])
})
