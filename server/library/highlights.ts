import { isOpenForAll } from '../access'
import { type Chapter, contentHash, paragraphIdOf } from './chapter'
import { chancesOf, chapterIdOf, idOf, pick } from './ids'
import { chapterOf, presentWorld, works } from './library'
import { daysAgo } from './times'

/** A marked passage, in the words of the API. */
export interface Highlight {
  readonly highlight_id: string
  readonly work_id: string
  readonly chapter_id: string
  readonly selected_text: string
  readonly note_body: string
  readonly color_key: string
  readonly source_locale: string
  readonly status: 'active' | 'deleted'
  readonly anchor_status: string
  readonly created_at: string
  readonly updated_at: string
  readonly deleted_at: string | null
  readonly paragraph_id: string
  readonly paragraph_index: number
  readonly selection_start_offset: number
  readonly selection_end_offset: number
  readonly text_prefix: string
  readonly text_suffix: string
  readonly paragraph_content_hash: string | null
  readonly [more: string]: unknown
}

interface MarkedWords {
  readonly words: string
  readonly color_key: string
  readonly note_body?: string
}

/** What somebody has marked in a chapter, as their list of highlights has it. */
export function marked(chapter: Chapter, { words, color_key, note_body = '' }: MarkedWords, age: number): Highlight {
  const chapter_id = chapterIdOf(chapter.work, chapter.chapter_no)
  const paragraph_index = chapter.paragraphs.findIndex(({ body }) => body.includes(words))
  const body = chapter.paragraphs[paragraph_index]?.body ?? ''
  const selection_start_offset = body.indexOf(words)
  const selection_end_offset = selection_start_offset + words.length
  return {
    highlight_id: idOf('highlight', `${chapter_id}-${words}`),
    work_id: idOf('work', chapter.work),
    chapter_id,
    selected_text: words,
    note_body,
    color_key,
    source_locale: chapter.locale,
    status: 'active',
    anchor_status: 'active',
    created_at: daysAgo(age),
    updated_at: daysAgo(age),
    deleted_at: null,
    paragraph_id: paragraphIdOf(chapter_id, paragraph_index),
    paragraph_index,
    selection_start_offset,
    selection_end_offset,
    text_prefix: body.slice(Math.max(0, selection_start_offset - 16), selection_start_offset),
    text_suffix: body.slice(selection_end_offset, selection_end_offset + 16),
    paragraph_content_hash: contentHash(body),
  }
}

const colors = ['yellow', 'yellow', 'yellow', 'green', 'blue', 'pink', 'purple']

/** Sentences that somebody has marked in one book after the other, the newest first. */
export function madeHighlights(name: string, count: number, notes: readonly string[]): readonly Highlight[] {
  const chance = chancesOf(`highlights-${name}`)
  // They were marked before the server started: not in what somebody has published since.
  const chapters = presentWorld
    .exit(works)
    .flatMap((work) => (isOpenForAll(work) && !work.made ? work.chapters().slice(0, 3) : []))
  const sentences = chapters.flatMap(({ read }) => {
    const chapter = read()
    const bodies = chapter?.paragraphs.filter(({ format }) => !format).map(({ body }) => body) ?? []
    const words = bodies.flatMap((body) => body.match(/[^。！？.!?]{12,90}[。！？.!?]/g) ?? []).map((it) => it.trim())
    return [...new Set(words)].map((it) => ({ chapter: chapter!, words: it }))
  })
  const every = Math.max(1, sentences.length / count)
  return Array.from({ length: Math.min(count, sentences.length) }, (_, index) => {
    const { chapter, words } = sentences[Math.floor(index * every)]!
    const note_body = notes.length > 0 && chance() < 0.25 ? pick(notes, chance) : ''
    return marked(chapter, { words, color_key: pick(colors, chance), note_body }, 0.3 + index / 3)
  })
}

const inLampRiver: readonly MarkedWords[] = [
  { words: '每一盏灯，都是一句没有说完的话', color_key: 'yellow', note_body: '整章的题眼。' },
  { words: '往事和生火一样，得先让柴自己干一干', color_key: 'green' },
  { words: '我守的是一句话', color_key: 'pink', note_body: '读到这里停了很久。' },
  { words: '像人合上眼睛那样，自己灭的', color_key: 'blue' },
]

export function lampRiverHighlights(): readonly Highlight[] {
  const chapter = chapterOf('lamp-river-1')?.entry.read()
  return chapter ? inLampRiver.map((words, index) => marked(chapter, words, 0.2 + index)) : []
}
