import { type Json, jsonList, jsonMap, jsonStringOrNull, jsonTrimmedOrNull } from '../../core/json'
import { ReaderChapterResponse } from '../reader/chapter/chapter-response'

/** The first chapters of a work, as far as everybody may read them. */
export interface ReaderWorkTrialResponse {
  readonly chapters: readonly ReaderChapterResponse[]
  /** Its text is still being translated. */
  readonly isProjecting: boolean
}

/** What the answer says once for all its chapters. */
const shared = [
  'work_id',
  'locale',
  'mode',
  'access_status',
  'trial_boundary',
  'capabilities',
  'illustrations',
  'projection_status',
  'footnotes_translation_status',
] as const

/** The chapter as it would come alone. */
function wholeChapter(trial: Json, { access_status: _, ...chapter }: Json, isLast: boolean): Json {
  const projection = jsonMap(chapter, 'projection')
  const given = Object.fromEntries(Object.entries(chapter).filter(([, value]) => value !== null && value !== ''))
  return {
    // Access is among it: that is decided once, for the whole trial, or not at all.
    ...Object.fromEntries(shared.flatMap((key) => (key in trial ? [[key, trial[key]]] : []))),
    ...given,
    entitlement: 'access_status' in trial ? { access_status: trial.access_status } : {},
    trial: {},
    author_note: '',
    projection: {
      projection_id: jsonTrimmedOrNull(projection, 'projection_id') ?? chapter.projection_id,
      translation_candidate_id:
        jsonTrimmedOrNull(projection, 'translation_candidate_id') ?? chapter.translation_candidate_id,
      source_version: chapter.source_version ?? projection.source_version,
    },
    trial_end: isLast ? trial.trial_end : null,
    next_anchor: isLast ? trial.next_anchor : null,
  }
}

const isEmpty = ({ paragraphs }: ReaderChapterResponse) => paragraphs.length === 0

export const ReaderWorkTrialResponse = {
  fromJson(trial: Json): ReaderWorkTrialResponse {
    const maps = jsonList(trial, 'chapters', (chapter) => chapter)
    const chapters = maps.map((chapter, index) =>
      ReaderChapterResponse.fromJson(wholeChapter(trial, chapter, index === maps.length - 1)),
    )
    const status = jsonStringOrNull(trial, 'projection_status')
    const isUnderWay = status === 'pending' || status === 'translating'
    const isProjecting = chapters.every(isEmpty) && (isUnderWay || chapters.some(ReaderChapterResponse.isProjecting))
    return { chapters, isProjecting }
  },

  /** What stands in where a work has no trial of its own: its first chapter. */
  fromSingleChapter: (chapter: ReaderChapterResponse): ReaderWorkTrialResponse => ({
    chapters: [chapter],
    isProjecting: ReaderChapterResponse.isProjecting(chapter),
  }),

  hasParagraphs: ({ chapters }: ReaderWorkTrialResponse): boolean => !chapters.every(isEmpty),

  /** The chapter of that id, else the first. */
  chapterById: ({ chapters }: ReaderWorkTrialResponse, chapterId: string): ReaderChapterResponse | null =>
    chapters.find((chapter) => chapterId !== '' && chapter.chapterId === chapterId) ?? chapters[0] ?? null,

  trialEnd: ({ chapters }: ReaderWorkTrialResponse) => chapters.at(-1)?.trialEnd ?? null,
  nextAnchor: ({ chapters }: ReaderWorkTrialResponse) => chapters.at(-1)?.nextAnchor ?? null,
}
