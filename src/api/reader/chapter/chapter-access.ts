import { doubleOrNull, type Field, flag, int, type ModelOf, model, objectOrNull } from '../../../core/model'

/** The server's decision on who may read a text, shared by works, cards, chapters and trials. */
export const ReaderAccessStatus = {
  publicFree: 'public_free',
  freeWindow: 'free_window',
  entitled: 'entitled',
  subscription: 'subscription',
  trial: 'trial',
  adChapterUnlock: 'ad_chapter_unlock',
  creditChapterUnlock: 'credit_chapter_unlock',
  entitlementRequired: 'entitlement_required',
  unknown: '',
} as const
export type ReaderAccessStatus = (typeof ReaderAccessStatus)[keyof typeof ReaderAccessStatus]

// A place in a text that is nearly right would open the wrong words: these fields take exact values or none.
const exactText =
  <Fallback extends string | null>(key: string, fallback: Fallback): Field<string | Fallback> =>
  ({ [key]: value }) =>
    typeof value === 'string' && value !== '' ? value : fallback

const exactInt =
  <Fallback extends number | null>(key: string, fallback: Fallback, least = 0): Field<number | Fallback> =>
  ({ [key]: value }) =>
    typeof value === 'number' && Number.isSafeInteger(value) && value >= least ? value : fallback

/** How far the free preview reaches: a number of "chapters" or of "characters". */
export const ReaderTrialBoundary = model({ mode: exactText('mode', null), value: exactInt('value', null) })
export interface ReaderTrialBoundary extends ModelOf<typeof ReaderTrialBoundary> {}

const place = { chapterId: exactText('chapter_id', ''), paragraphIndex: exactInt('paragraph_index', -1) }

const TrialEndAnchor = model({
  ...place,
  charEndOffset: (map): number | null => {
    const key = 'char_end_offset' in map ? 'char_end_offset' : 'char_offset'
    return map[key] == null ? null : exactInt(key, -1)(map)
  },
})

/** Where the free preview ends inside a chapter. */
export const readerTrialEnd = objectOrNull(
  'trial_end',
  TrialEndAnchor,
  ({ chapterId, paragraphIndex, charEndOffset }) =>
    chapterId !== '' && paragraphIndex >= 0 && (charEndOffset ?? 0) >= 0,
)

const TrialNextAnchor = model({
  ...place,
  charOffset: exactInt('char_offset', -1),
  sourceParagraphLength: exactInt('source_paragraph_length', null, 1),
  translatedCharOffset: exactInt('translated_char_offset', null),
  translatedLocale: exactText('translated_locale', null),
})
export interface ReaderTrialNextAnchor extends ModelOf<typeof TrialNextAnchor> {}

/** Where reading goes on after the preview, possibly in a translated text. */
export const readerNextAnchor = objectOrNull(
  'next_anchor',
  TrialNextAnchor,
  ({ chapterId, paragraphIndex, charOffset }) => chapterId !== '' && paragraphIndex >= 0 && charOffset >= 0,
)

export const ReaderChapterTrial = model({
  inTrial: flag('in_trial'),
  trialRatio: doubleOrNull('trial_ratio'),
  trialChapterLimit: int('trial_chapter_limit'),
  currentChapterNo: int('current_chapter_no'),
  totalChapters: int('total_chapters'),
})
