import { type Json, jsonTrimmedOrNull } from '../../core/json'
import {
  date,
  intOrNull,
  type ModelOf,
  model,
  objects,
  text,
  trimmed,
  trimmedOrNull,
  trimmedTexts,
} from '../../core/model'

/** The steps to a new work. */
export const publishSteps = ['write', 'preview', 'info', 'publish'] as const

const DraftChapter = model({
  title: text('title'),
  body: text('body'),
  /** The name of its picture among those of the draft. */
  headerImage: trimmedOrNull('header_image'),
})
export interface DraftChapter extends ModelOf<typeof DraftChapter> {}

export const emptyChapter: DraftChapter = { title: '', body: '', headerImage: null }

/** Whether there is anything in it. */
export const hasContent = ({ title, body, headerImage }: DraftChapter): boolean =>
  title.trim() !== '' || body.trim() !== '' || headerImage !== null

const isDigest = (value: unknown): value is string => typeof value === 'string' && /^[0-9a-f]{64}$/.test(value)

function originalDigests({ illustration_original_digests: digests }: Json): Readonly<Record<string, string>> {
  const entries = Object.entries((digests ?? {}) as Json)
  return Object.fromEntries(entries.filter((entry): entry is [string, string] => entry.every(isDigest)))
}

/** What an author has begun: a new work with its first chapter, or further chapters of one that is out. */
const Draft = model(
  {
    id: trimmed('id'),
    /** Of the work, or of its first chapter while the work has none. */
    title: text('title'),
    body: text('body'),
    updatedAt: date('updated_at'),
    headerImage: trimmedOrNull('header_image'),
    /** How far a new work has come. */
    stepIndex: ({ step_index: step }) => (publishSteps[Number(step)] && Number.isInteger(step) ? Number(step) : 0),
    /** The work that gets the chapters; none for a new one. */
    workId: trimmedOrNull('work_id'),
    chapters: objects('chapters', DraftChapter),
    activeChapterIndex: intOrNull('active_chapter_index'),
    /** The pictures in the text of a new work, by the digests that the server gave them. */
    illustrations: (map) => [...new Set(trimmedTexts('illustrations')(map))],
    /** By the same digests, those of the files that the author chose. */
    originalDigests,
  },
  {
    hasTitle: ({ title }) => title.trim() !== '',
    chapterCount: ({ chapters }) => chapters.filter(hasContent).length,
  },
)
export interface CreateCenterDraft extends ModelOf<typeof Draft> {}

export type DraftFields = Omit<CreateCenterDraft, 'hasTitle' | 'chapterCount'>

/** A draft begins with what it is about; the rest is empty. */
export const newDraft = (fields: Pick<DraftFields, 'id'> & Partial<DraftFields>): CreateCenterDraft =>
  Draft.with(Draft({}), { updatedAt: new Date(), ...fields })

export const draftFromJson = (json: Json): CreateCenterDraft | null =>
  jsonTrimmedOrNull(json, 'id') === null ? null : Draft(json)

export const draftToJson = (draft: CreateCenterDraft): Json => ({
  id: draft.id,
  title: draft.title,
  body: draft.body,
  updated_at: draft.updatedAt?.toISOString() ?? null,
  header_image: draft.headerImage ?? undefined,
  step_index: draft.stepIndex,
  ...(draft.workId !== null && {
    work_id: draft.workId,
    chapters: draft.chapters.map(({ title, body, headerImage }) => ({
      title,
      body,
      header_image: headerImage ?? undefined,
    })),
    active_chapter_index: draft.activeChapterIndex ?? undefined,
  }),
  ...(draft.illustrations.length > 0 && {
    illustrations: draft.illustrations,
    illustration_original_digests: draft.originalDigests,
  }),
})
