import {
  flag,
  int,
  intOrNull,
  type ModelOf,
  model,
  object,
  objectOrNull,
  text,
  textOrNull,
  trimmedOrNull,
  word,
} from '../../../core/model'
import type { ReaderRetranslationSelection } from '../reader-retranslation-api'
import {
  ReaderAccessStatus,
  ReaderChapterTrial,
  ReaderTrialBoundary,
  readerNextAnchor,
  readerTrialEnd,
} from './chapter-access'
import { type ReaderChapterParagraph, readerParagraphs } from './chapter-paragraph'
import { publicImageUrl } from './illustration'
import { detachedFootnote, readerFootnotes, readerInlineAnnotations, readerTermMarks } from './text-marks'

/** The translations that the reader adopted in a chapter, and the chapter as it was before. */
export interface ReaderChapterRetranslations {
  readonly base: ReaderChapterResponse
  readonly selections: readonly ReaderRetranslationSelection[]
}

interface Access {
  readonly paragraphs: readonly ReaderChapterParagraph[]
  readonly accessStatus: ReaderAccessStatus
  readonly hasAccessStatus: boolean
  readonly entitlementStatus: string | null
}

/** The server named two different decisions; neither is acted upon. */
const hasAccessConflict = ({ hasAccessStatus, entitlementStatus, accessStatus }: Access) =>
  hasAccessStatus && entitlementStatus !== null && entitlementStatus !== accessStatus

const closed: readonly string[] = [ReaderAccessStatus.unknown, ReaderAccessStatus.entitlementRequired]

const isClosed = (access: Access) =>
  hasAccessConflict(access) || (access.hasAccessStatus && closed.includes(access.accessStatus))

const lacksText =
  (...statuses: readonly string[]) =>
  ({ paragraphs, projectionStatus }: Pick<Access, 'paragraphs'> & { readonly projectionStatus: string | null }) =>
    paragraphs.length === 0 && statuses.includes(projectionStatus ?? '')

/** One chapter as the server delivers it for reading. */
export const ReaderChapterResponse = model(
  {
    chapterId: text('chapter_id'),
    workId: text('work_id'),
    title: text('title'),
    chapterNo: int('chapter_no'),
    authorNote: text('author_note'),
    paragraphs: readerParagraphs,
    inlineAnnotations: readerInlineAnnotations,
    accessStatus: word('access_status', ReaderAccessStatus, ''),
    /** Whether the server decided on access at all. */
    hasAccessStatus: (map) => 'access_status' in map,
    /** The server's word as it came, to be compared with the chapter's own access status. */
    entitlementStatus: object('entitlement', textOrNull('access_status')),
    trialBoundary: objectOrNull('trial_boundary', ReaderTrialBoundary),
    trialEnd: readerTrialEnd,
    nextAnchor: readerNextAnchor,
    trial: object('trial', ReaderChapterTrial),
    locale: textOrNull('locale'),
    /** "source" marks the untranslated text. */
    mode: textOrNull('mode'),
    projectionStatus: textOrNull('projection_status'),
    estimatedReadyAfterSeconds: intOrNull('estimated_ready_after_seconds'),
    projectionId: object('projection', trimmedOrNull('projection_id')),
    translationCandidateId: object('projection', trimmedOrNull('translation_candidate_id')),
    sourceVersion: object('projection', intOrNull('source_version')),
    aiExplainEnabled: object('capabilities', flag('ai_explain')),
    headerImageUrl: object('header_image', publicImageUrl('url')),
    termMarks: readerTermMarks,
    footnotes: readerFootnotes,
    footnotesTranslationStatus: textOrNull('footnotes_translation_status'),
    /** Set where the reader's own choice of translation was laid over the chapter. */
    retranslations: (): ReaderChapterRetranslations | null => null,
  },
  {
    hasAccessConflict: (chapter) => hasAccessConflict(chapter),
    /** The reader may not have its text. */
    isClosed: (chapter) => isClosed(chapter),
    isReadable: (chapter) => chapter.paragraphs.length > 0 && !isClosed(chapter),
    isProjecting: lacksText('pending', 'queued', 'translating'),
    isTranslationFailed: lacksText('failed'),
    isTranslationUnavailable: lacksText('unavailable'),
    isTrialEndChapter: ({ trialEnd, chapterId }) => trialEnd?.chapterId === chapterId,
  },
)
export interface ReaderChapterResponse extends ModelOf<typeof ReaderChapterResponse> {}

/** The chapter as the server sent it, whatever the reader has chosen to see in its place. */
export const serverChapterOf = (chapter: ReaderChapterResponse): ReaderChapterResponse =>
  chapter.retranslations?.base ?? chapter

/** The translation that the reader adopted for a paragraph. */
export const readerRetranslationAt = (
  { retranslations }: Pick<ReaderChapterResponse, 'retranslations'>,
  paragraphIndex: number,
): ReaderRetranslationSelection | null =>
  retranslations?.selections.find(
    ({ paragraphStart, paragraphEnd }) => paragraphStart <= paragraphIndex && paragraphIndex <= paragraphEnd,
  ) ?? null

/**
 * The chapter with adopted translations laid over it. Marks that pointed into the replaced texts would point at the
 * wrong words: terms go, footnotes stay with their paragraph.
 */
export function overlaidChapter(
  chapter: ReaderChapterResponse,
  changes: Pick<ReaderChapterResponse, 'paragraphs' | 'inlineAnnotations' | 'retranslations'>,
): ReaderChapterResponse {
  const isReplaced = ({ paragraphIndex }: { readonly paragraphIndex: number }) =>
    readerRetranslationAt(changes, paragraphIndex) !== null
  return ReaderChapterResponse.with(chapter, {
    ...changes,
    termMarks: chapter.termMarks.filter((mark) => !isReplaced(mark)),
    footnotes: chapter.footnotes.map((note) => (isReplaced(note) ? detachedFootnote(note) : note)),
  })
}
