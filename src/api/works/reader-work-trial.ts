import { type Json, jsonIntOrNull, jsonList, jsonMap, jsonTrimmedOrNull } from '../../core/json'
import { type Field, type ModelOf, model, textOrNull } from '../../core/model'
import { ReaderChapterResponse } from '../reader/chapter/chapter-response'

const ofChapter = [
  'chapter_id',
  'title',
  'chapter_no',
  'paragraphs',
  'body',
  'inline_annotations',
  'term_marks',
  'footnotes',
] as const
/** What the answer says once for all its chapters. Access is decided for the whole trial. */
const ofTrial = ['work_id', 'locale', 'mode', 'access_status', 'trial_boundary', 'capabilities'] as const
/** What it says for the chapters that don't say it themselves. */
const ofEither = ['illustrations', 'projection_status', 'footnotes_translation_status'] as const

const pick = (map: Json, keys: readonly string[]): Json =>
  Object.fromEntries(keys.filter((key) => key in map).map((key) => [key, map[key]]))

/** The chapter as it would come alone. */
function wholeChapter(trial: Json, chapter: Json, isLast: boolean): Json {
  const projection = jsonMap(chapter, 'projection')
  return {
    ...pick(chapter, ofChapter),
    ...pick(trial, ofTrial),
    ...Object.fromEntries(ofEither.map((key) => [key, chapter[key] || trial[key]])),
    projection: {
      projection_id: jsonTrimmedOrNull(projection, 'projection_id') ?? chapter.projection_id,
      translation_candidate_id:
        jsonTrimmedOrNull(projection, 'translation_candidate_id') ?? chapter.translation_candidate_id,
      source_version: jsonIntOrNull(chapter, 'source_version') ?? projection.source_version,
    },
    ...(isLast && pick(trial, ['trial_end', 'next_anchor'])),
  }
}

const chapters: Field<readonly ReaderChapterResponse[]> = (trial) => {
  const maps = jsonList(trial, 'chapters', (chapter) => chapter)
  return maps.map((chapter, index) => ReaderChapterResponse(wholeChapter(trial, chapter, index === maps.length - 1)))
}

const hasParagraphs = ({ chapters }: { readonly chapters: readonly ReaderChapterResponse[] }) =>
  chapters.some(({ paragraphs }) => paragraphs.length > 0)

/** The first chapters of a work, as far as everybody may read them. */
export const ReaderWorkTrialResponse = model(
  { chapters, projectionStatus: textOrNull('projection_status') },
  {
    hasParagraphs,
    /** Its text is still being translated. */
    isProjecting: (trial) =>
      !hasParagraphs(trial) &&
      (['pending', 'translating'].includes(trial.projectionStatus ?? '') ||
        trial.chapters.some(({ isProjecting }) => isProjecting)),
    trialEnd: ({ chapters }) => chapters.at(-1)?.trialEnd ?? null,
    nextAnchor: ({ chapters }) => chapters.at(-1)?.nextAnchor ?? null,
  },
)
export interface ReaderWorkTrialResponse extends ModelOf<typeof ReaderWorkTrialResponse> {}
