import type { Context } from 'hono'
import { accessTo, openedBy, trialOf } from '../access'
import { chapterIn } from '../editions'
import { chapterAnswer, cutChapter } from '../library/chapter'
import type { PlacedChapter } from '../library/library'
import type { Paragraph } from '../library/paragraph'
import { accountOf } from '../request'
import type { State } from '../state'
import { originOf } from './works'

/** A chapter as far as who asks may read it, in the language they want. */
export function shownChapter(c: Context, state: State, { work, entry }: PlacedChapter, locale?: string, mode?: string) {
  const opened = openedBy(state, accountOf(c, state))
  const access_status = accessTo(work, entry, opened)
  const { text, terms } = chapterIn(work, entry, locale, mode)
  const trial = trialOf(work, access_status, opened)
  const shown = access_status === 'entitlement_required' ? null : text
  const end = trial.trial_end
  const isCut = shown && work.free_characters && end?.chapter_id === entry.id
  const { title, no: chapter_no } = entry
  const empty = { work: work.name, chapter_no, title, locale: work.language, paragraphs: [] }
  const given = (isCut ? cutChapter(shown, end.paragraph_index, end.char_end_offset) : shown) ?? empty
  return chapterAnswer({ ...given, paragraphs: withComments(c, state, entry.id, given.paragraphs) }, originOf(c), {
    ...terms,
    access_status,
    entitlement: { access_status },
    ...trial,
    trial: {
      in_trial: access_status === 'trial',
      trial_chapter_limit: work.free_chapters ?? 1,
      current_chapter_no: chapter_no,
      total_chapters: work.chapters().length,
    },
  })
}

/** Each paragraph with the number of comments that there are on it. */
function withComments(c: Context, state: State, chapterId: string, paragraphs: readonly Paragraph[]) {
  const counts = new Map<number, number>()
  for (const { paragraphIndex = -1 } of state.posts.under('paragraph_comment', chapterId, accountOf(c, state))) {
    counts.set(paragraphIndex, (counts.get(paragraphIndex) ?? 0) + 1)
  }
  return paragraphs.map((paragraph, index) => ({ ...paragraph, comment_count: counts.get(index) ?? 0 }))
}
