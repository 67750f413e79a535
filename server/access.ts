import type { Account } from './accounts'
import type { ChapterEntry, Work } from './library/work'
import type { State } from './state'

/** What a reader has opened for good, by id. */
export interface Opened {
  readonly works: readonly string[]
  readonly chapters: readonly string[]
}

export const nothingOpened: Opened = { works: [], chapters: [] }

export const openedBy = ({ opened }: State, account: Account | null): Opened =>
  account ? opened.of(account) : nothingOpened

const freeFor: Readonly<Record<string, string>> = {
  free: 'public_free',
  public_domain: 'public_free',
  free_window: 'free_window',
}

export const isOpenForAll = ({ access }: Work): boolean => access in freeFor

const trialChapters = ({ free_chapters = 1 }: Work) => free_chapters

/** How many chapters can be read on end: the trial, and what was opened right behind it. */
function chaptersOnEnd(work: Work, opened: Opened): number {
  if (work.free_characters) return trialChapters(work)
  const entries = work.chapters()
  const closed = entries.findIndex(({ id, no }) => no > trialChapters(work) && !opened.chapters.includes(id))
  return closed < 0 ? entries.length : closed
}

/** What can be read of a work without opening it. Whoever likes it finds something to read on in, so far as there is more. */
export const openingOf = (work: Work): readonly ChapterEntry[] => {
  const chapters = work.chapters()
  return chapters.slice(0, Math.min(3, Math.max(1, chapters.length - 1)))
}

/** Who may read the chapter, in the server's words. */
export function accessTo(work: Work, chapter: Pick<ChapterEntry, 'id' | 'no'>, opened: Opened): string {
  const free = freeFor[work.access]
  if (free) return free
  if (opened.works.includes(work.id)) return work.access === 'subscription' ? 'subscription' : 'entitled'
  if (opened.chapters.includes(chapter.id)) return 'credit_chapter_unlock'
  if (chapter.no <= trialChapters(work)) return 'trial'
  return work.access === 'ads' ? 'ad_chapter_unlock' : 'entitlement_required'
}

/** The work as a whole is as open as its beginning. */
export const accessToWork = (work: Work, opened: Opened): string => accessTo(work, { id: '', no: 1 }, opened)

interface Anchors {
  readonly trial_end?: {
    readonly chapter_id: string
    readonly paragraph_index: number
    readonly char_end_offset: number
  }
  /** Where reading goes on behind the trial. */
  readonly next_anchor?: object | null
}

export interface Trial extends Anchors {
  readonly trial_boundary?: { readonly mode: string; readonly value: number }
}

/** What the server says of a trial, with the work and with each of its free chapters. */
export function trialOf(work: Work, status: string, opened: Opened): Trial {
  if (status !== 'trial') return {}
  const { free_characters: characters } = work
  const trial_boundary = characters
    ? { mode: 'characters', value: characters }
    : { mode: 'chapters', value: chaptersOnEnd(work, opened) }
  return { trial_boundary, ...anchorsAfter(work, work.chapters()[chaptersOnEnd(work, opened) - 1]) }
}

/** Where a preview ends that goes as far as the chapter, and where reading goes on. */
export function anchorsAfter(work: Work, last: ChapterEntry | undefined): Anchors {
  if (!last) return {}
  const bodies = last.read()?.paragraphs.map(({ body }) => body) ?? []
  if (work.free_characters) return anchorsInside(last.id, bodies, work.free_characters)
  const next = work.chapters().find(({ no }) => no > last.no)
  return {
    trial_end: { chapter_id: last.id, paragraph_index: bodies.length - 1, char_end_offset: bodies.at(-1)?.length ?? 0 },
    next_anchor: next ? { chapter_id: next.id, paragraph_index: 0, char_offset: 0 } : null,
  }
}

function anchorsInside(chapter_id: string, bodies: readonly string[], characters: number): Anchors {
  let left = characters
  const found = bodies.findIndex((body) => {
    if (left <= body.length) return true
    left -= body.length
    return false
  })
  if (found < 0) return {}
  return {
    trial_end: { chapter_id, paragraph_index: found, char_end_offset: left },
    next_anchor: {
      chapter_id,
      paragraph_index: found,
      char_offset: left,
      source_paragraph_length: bodies[found]!.length,
    },
  }
}
