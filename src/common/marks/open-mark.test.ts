import { expect, it, vi } from 'vitest'
import { ReaderBookmark } from '../../api/reader/bookmark'
import { ReaderHighlight } from '../../api/reader/highlight'
import { navigator } from '../../navigation/navigator'
import { openBookmark, openHighlight } from './open-mark'

const push = vi.spyOn(navigator, 'push').mockResolvedValue(undefined)
const place = { paragraph_index: 3, offset: 7 }
const own = { personal_book_id: 'book', personal_unit_id: 'unit' }
const passage = ReaderHighlight({ ...own, selected_text: 'bells' })

it.each([
  ['a highlight in a book of the reader’s own', () => openHighlight(passage), { unitId: 'unit', highlight: passage }],
  [
    'a bookmark there',
    () => openBookmark(ReaderBookmark({ ...own, personal_position: place })),
    { unitId: 'unit', bookmarkPosition: { paragraphIndex: 3, offset: 7 } },
  ],
  [
    'a bookmark in a work',
    () =>
      openBookmark(
        ReaderBookmark({
          work_id: 'work',
          chapter_id: 'chapter',
          locale: 'en',
          position: { ...place, paragraph_id: 'p', source_locale: 'en' },
        }),
      ),
    { contentLocale: 'en', chapterId: 'chapter', bookmarkPosition: { paragraphIndex: 3, offset: 7 } },
  ],
  [
    'a highlight whose words are gone, at its chapter’s beginning',
    () => openHighlight(ReaderHighlight({ work_id: 'work', chapter_id: 'chapter', anchor_status: 'orphaned' })),
    { chapterId: 'chapter', anchor: undefined },
  ],
])('opens %s', (_, open, options) => {
  open()
  expect(push.mock.lastCall?.[1]).toMatchObject({ options })
})
