import { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import { carriedAddress } from '../../../platform/http-address'
import type { ReaderFontFamily } from '../../look/reading-options'
import { prepareReaderChapter } from '../typography/chapter-preparation'

/** For tests and the gallery: the local server's library, which shows all that a page can hold. */
export const sampleChapters = [
  'lamp-river-1',
  'night-post-1',
  'two-lighthouses-1',
  'type-museum-1',
  'water-seller-1',
  'umbrella-shop-1',
  'rain-ticket-1',
]

export async function loadSampleChapter(id: string, family: ReaderFontFamily): Promise<ReaderChapterResponse> {
  const address = `${import.meta.env.VITE_API_BASE_URL}/api/v1/reader/chapters/${id}`
  const answer = await fetch(carriedAddress(address))
  const chapter = ReaderChapterResponse(await answer.json())
  await prepareReaderChapter(chapter, family)
  return chapter
}
