import { jsonIntOrNull, jsonMap, jsonString, jsonTrimmedOrNull } from '../../../core/json'

/** Where a block of links leads: out to an address, or to a place in another chapter. */
export interface ReaderLinkPayload {
  readonly label: string
  readonly url: string | null
  readonly targetChapterId: string | null
  readonly targetChapterNo: number | null
  readonly targetParagraphIndex: number | null
  readonly sourceStartOffset: number | null
  readonly sourceEndOffset: number | null
  readonly targetSourceOffset: number | null
}

export const ReaderLinkPayload = {
  fromJson(json: unknown): ReaderLinkPayload {
    const map = jsonMap(json)
    return {
      label: jsonString(map, 'label').trim(),
      url: jsonTrimmedOrNull(map, 'url'),
      targetChapterId: jsonTrimmedOrNull(map, 'target_chapter_id'),
      targetChapterNo: jsonIntOrNull(map, 'target_chapter_no'),
      targetParagraphIndex: jsonIntOrNull(map, 'target_paragraph_index'),
      sourceStartOffset: jsonIntOrNull(map, 'source_start_offset'),
      sourceEndOffset: jsonIntOrNull(map, 'source_end_offset'),
      targetSourceOffset: jsonIntOrNull(map, 'target_source_offset'),
    }
  },
}
