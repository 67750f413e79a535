import { beforeEach, expect, it, vi } from 'vitest'
import { ReaderWorkCardResponse } from '../../../api/works/reader-work'
import { Latest } from '../../../core/latest'
import { linesOfText, testMetrics } from '../../../reader/engine/pagination/test-chapter'
import { startReaderDevice } from '../../../reader/session/test-reader'
import { HomeTrial } from './home-trial'

const answer = { chapters: [{ chapter_id: 'c1', paragraphs: [{ paragraph_id: 'p', body: linesOfText(60) }] }] }
const card = (fields: object = {}) =>
  ReaderWorkCardResponse({ work_id: 'w', chapters: [{ chapter_id: 'c1' }], summary: linesOfText(2), ...fields })

function openTrial(work: ReaderWorkCardResponse) {
  const trial = new HomeTrial(work, { loads: new Latest({ isClosed: false }), rest: async () => {} })
  trial.layOutFor(testMetrics({ pageHeight: 500, firstPageHeight: 500 }))
  return trial
}

let asked: string[]
beforeEach(async () => {
  asked = []
  vi.stubGlobal('window', { innerWidth: 390, innerHeight: 844 })
  await startReaderDevice(async ({ url }) => {
    asked.push(url)
    return Response.json(answer)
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
