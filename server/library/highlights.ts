import { type Chapter, paragraphIdOf } from './chapter'
import { lampRiver } from './chapters/lamp-river'
import { chapterIdOf, idOf } from './ids'

interface MarkedWords {
  readonly words: string
  readonly color_key: 'yellow' | 'green' | 'blue' | 'pink' | 'purple'
  readonly note_body?: string
}

/** What somebody has marked in a chapter, as their list of highlights has it. */
function marked(chapter: Chapter, passages: readonly MarkedWords[]) {
  const chapter_id = chapterIdOf(chapter.work, chapter.chapter_no)
  return passages.map(({ words, color_key, note_body = '' }, index) => {
    const paragraph_index = chapter.paragraphs.findIndex(({ body }) => body.includes(words))
    const { body } = chapter.paragraphs[paragraph_index]!
    const selection_start_offset = body.indexOf(words)
    const selection_end_offset = selection_start_offset + words.length
    return {
      highlight_id: idOf('highlight', `${chapter_id}-${index}`),
      work_id: idOf('work', chapter.work),
      chapter_id,
      chapter_title: chapter.title,
      chapter_no: chapter.chapter_no,
      selected_text: words,
      note_body,
      color_key,
      source_locale: chapter.locale,
      status: 'active',
      anchor_status: 'active',
      created_at: `2025-03-0${index + 1}T20:15:00Z`,
      paragraph_id: paragraphIdOf(chapter_id, paragraph_index),
      paragraph_index,
      selection_start_offset,
      selection_end_offset,
      text_prefix: body.slice(Math.max(0, selection_start_offset - 16), selection_start_offset),
      text_suffix: body.slice(selection_end_offset, selection_end_offset + 16),
    }
  })
}

export const lampRiverHighlights = marked(lampRiver, [
  { words: '每一盏灯，都是一句没有说完的话', color_key: 'yellow', note_body: '整章的题眼。' },
  { words: '往事和生火一样，得先让柴自己干一干', color_key: 'green' },
  { words: '我守的是一句话', color_key: 'pink', note_body: '读到这里停了很久。' },
  { words: '像人合上眼睛那样，自己灭的', color_key: 'blue' },
])
