import {
  jsonInt,
  jsonIntOrNull,
  jsonList,
  jsonMap,
  jsonObjectOrNull,
  jsonString,
  jsonStringOrNull,
  jsonTrimmedOrNull,
  jsonWord,
} from '../../../core/json'
import { ReaderAccessStatus } from './access-status'
import {
  ReaderChapterEntitlement,
  ReaderChapterTrial,
  ReaderTrialBoundary,
  ReaderTrialEndAnchor,
  ReaderTrialNextAnchor,
} from './chapter-access'
import { ReaderChapterParagraph } from './chapter-paragraph'
import { parseReaderFootnotes, ReaderFootnote } from './footnote'
import { readerIllustrationLookup } from './illustration'
import { ReaderInlineAnnotation } from './inline-annotation'
import { publicImageUrl } from './public-image-url'
import { ReaderChapterRetranslations } from './retranslation'
import { ReaderTermMark } from './term-mark'
import { ReaderTextRange } from './text-range'

/** One chapter as the server delivers it for reading. A changed chapter is a new value. */
export interface ReaderChapterResponse {
  readonly chapterId: string
  readonly workId: string
  readonly title: string
  readonly chapterNo: number
  readonly authorNote: string
  readonly paragraphs: readonly ReaderChapterParagraph[]
  readonly inlineAnnotations: readonly ReaderInlineAnnotation[]
  readonly accessStatus: ReaderAccessStatus
  /** Whether the server decided on access at all. */
  readonly hasAccessStatus: boolean
  readonly trialBoundary: ReaderTrialBoundary | null
  readonly trialEnd: ReaderTrialEndAnchor | null
  readonly nextAnchor: ReaderTrialNextAnchor | null
  readonly trial: ReaderChapterTrial
  readonly entitlement: ReaderChapterEntitlement
  readonly locale: string | null
  /** "source" marks the untranslated text. */
  readonly mode: string | null
  readonly projectionStatus: string | null
  readonly estimatedReadyAfterSeconds: number | null
  readonly projectionId: string | null
  readonly translationCandidateId: string | null
  readonly sourceVersion: number | null
  readonly aiExplainEnabled: boolean
  readonly headerImageUrl: string | null
  readonly termMarks: readonly ReaderTermMark[]
  readonly footnotes: readonly ReaderFootnote[]
  readonly footnotesTranslationStatus: string | null
  /** Set where the reader's own choice of translation was laid over the chapter. */
  readonly retranslations: ReaderChapterRetranslations | null
}

type Chapter = ReaderChapterResponse

const projecting: readonly (string | null)[] = ['pending', 'queued', 'translating']

export const ReaderChapterResponse = {
  fromJson(json: unknown): ReaderChapterResponse {
    const map = jsonMap(json)
    const projection = jsonMap(map, 'projection')
    return {
      chapterId: jsonString(map, 'chapter_id'),
      workId: jsonString(map, 'work_id'),
      title: jsonString(map, 'title'),
      chapterNo: jsonInt(map, 'chapter_no'),
      authorNote: jsonString(map, 'author_note'),
      paragraphs: ReaderChapterParagraph.listFrom(map, readerIllustrationLookup(map, 'illustrations')),
      inlineAnnotations: jsonList(map, 'inline_annotations', ReaderInlineAnnotation.fromJson).filter(
        ReaderTextRange.isValid,
      ),
      accessStatus: jsonWord(map, 'access_status', ReaderAccessStatus, ReaderAccessStatus.unknown),
      hasAccessStatus: 'access_status' in map,
      trialBoundary: jsonObjectOrNull(map, 'trial_boundary', ReaderTrialBoundary.fromJson),
      trialEnd: ReaderTrialEndAnchor.fromJsonOrNull(map.trial_end),
      nextAnchor: ReaderTrialNextAnchor.fromJsonOrNull(map.next_anchor),
      trial: ReaderChapterTrial.fromJson(map.trial),
      entitlement: ReaderChapterEntitlement.fromJson(map.entitlement),
      locale: jsonStringOrNull(map, 'locale'),
      mode: jsonStringOrNull(map, 'mode'),
      projectionStatus: jsonStringOrNull(map, 'projection_status'),
      estimatedReadyAfterSeconds: jsonIntOrNull(map, 'estimated_ready_after_seconds'),
      projectionId: jsonTrimmedOrNull(projection, 'projection_id'),
      translationCandidateId: jsonTrimmedOrNull(projection, 'translation_candidate_id'),
      sourceVersion: jsonIntOrNull(projection, 'source_version'),
      aiExplainEnabled: jsonMap(map, 'capabilities').ai_explain === true,
      headerImageUrl: publicImageUrl(jsonString(jsonMap(map, 'header_image'), 'url')),
      termMarks: jsonList(map, 'term_marks', ReaderTermMark.fromJson).filter(ReaderTermMark.isValid),
      footnotes: parseReaderFootnotes(map, 'footnotes'),
      footnotesTranslationStatus: jsonStringOrNull(map, 'footnotes_translation_status'),
      retranslations: null,
    }
  },

  /** The server named two different decisions; neither is acted upon. */
  hasAccessConflict: (chapter: Chapter): boolean =>
    chapter.hasAccessStatus &&
    chapter.entitlement.accessStatus !== null &&
    chapter.entitlement.accessStatus !== chapter.accessStatus,

  isReadable(chapter: Chapter): boolean {
    if (chapter.paragraphs.length === 0 || ReaderChapterResponse.hasAccessConflict(chapter)) return false
    if (!chapter.hasAccessStatus) return true
    const { unknown, entitlementRequired } = ReaderAccessStatus
    return chapter.accessStatus !== unknown && chapter.accessStatus !== entitlementRequired
  },

  isProjecting: (chapter: Chapter): boolean =>
    chapter.paragraphs.length === 0 && projecting.includes(chapter.projectionStatus),

  isTranslationFailed: (chapter: Chapter): boolean =>
    chapter.paragraphs.length === 0 && chapter.projectionStatus === 'failed',

  isTranslationUnavailable: (chapter: Chapter): boolean =>
    chapter.paragraphs.length === 0 && chapter.projectionStatus === 'unavailable',

  isTrialEndChapter: (chapter: Chapter): boolean => chapter.trialEnd?.chapterId === chapter.chapterId,

  /**
   * The chapter with adopted translations laid over it. Marks that pointed into the replaced texts would point at the
   * wrong words: terms go, footnotes stay with their paragraph.
   */
  overlaid(
    chapter: Chapter,
    paragraphs: readonly ReaderChapterParagraph[],
    inlineAnnotations: readonly ReaderInlineAnnotation[],
    retranslations: ReaderChapterRetranslations,
  ): ReaderChapterResponse {
    const isReplaced = ({ paragraphIndex }: { readonly paragraphIndex: number }) =>
      ReaderChapterRetranslations.at(retranslations, paragraphIndex) !== null
    return {
      ...chapter,
      paragraphs,
      inlineAnnotations,
      termMarks: chapter.termMarks.filter((mark) => !isReplaced(mark)),
      footnotes: chapter.footnotes.map((note) => (isReplaced(note) ? ReaderFootnote.detachInlineRange(note) : note)),
      retranslations,
    }
  },
}
