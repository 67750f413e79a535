import type { ChapterBatch } from '../../api/publishing/author-import'
import { authorImportApi } from '../../api/publishing/author-import-api'
import { authorWorkApi, type NewChapter } from '../../api/publishing/author-work-api'
import { sha256Hex } from '../../core/digest'
import { find, service } from '../../core/registry'
import { backendMessageOr } from '../../net/backend-api-error'
import { VarnelCreatorWorkDetailPageText } from '../../text/groups/create-center/creator-work-detail-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { hasFields, KeptRequests } from '../sending/kept-requests'
import { type DraftChapter, newDraft } from './draft'
import { draftStore } from './draft-store'

interface ChapterAppend {
  readonly workId: string
  /** What they are in the draft, which they leave once they have arrived. */
  readonly digests: readonly string[]
  /** One with pictures goes as it is, others together. */
  readonly sent: NewChapter | ChapterBatch
}

export const serialDraftId = (workId: string): string => `serial:${workId}`

export const digestOfChapter = ({ title, body, headerImage }: DraftChapter): string =>
  sha256Hex(JSON.stringify([title, body, headerImage]))

/** Without those that were sent, each once. */
export function withoutSent(chapters: readonly DraftChapter[], digests: readonly string[]): readonly DraftChapter[] {
  const gone = [...digests]
  return chapters.filter((chapter) => {
    const place = gone.length > 0 ? gone.indexOf(digestOfChapter(chapter)) : -1
    if (place >= 0) gone.splice(place, 1)
    return place < 0
  })
}

/** Takes the chapters that have arrived out of the draft of whoever sent them. */
export function dropAppended({ workId, digests }: ChapterAppend, userId?: string): void {
  const store = find(draftStore)
  const draft = store.find(serialDraftId(workId), userId)
  if (!draft) return
  const chapters = withoutSent(draft.chapters, digests)
  if (chapters.length === 0) store.remove(draft.id, userId)
  else store.save(newDraft({ ...draft, updatedAt: new Date(), chapters, activeChapterIndex: 0 }), userId)
}

/** New chapters on their way to a work: each arrives once, whatever the line and the browser do. */
export const chapterAppends = service(
  'ChapterAppends',
  () =>
    new KeptRequests<ChapterAppend, unknown>('chapters', {
      isKnown: hasFields<ChapterAppend>({ workId: 'string', digests: 'object', sent: 'object' }),
      send: ({ workId, sent }, key) =>
        'chapters' in sent
          ? find(authorImportApi).appendBatch(workId, sent, key)
          : find(authorWorkApi).appendChapter(workId, sent, key),
      onSettled: (sent, request) => {
        const { addChapterFailed, serialSaved } = textNow(VarnelCreatorWorkDetailPageText)
        if (sent.end === 'done') dropAppended(request)
        VarnelToast.show(sent.end === 'done' ? serialSaved : backendMessageOr(sent.failure, addChapterFailed))
      },
      isFree: true,
    }),
)
