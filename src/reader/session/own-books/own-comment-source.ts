import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import type {
  ChapterCommentSource,
  PlaceCommentSource,
  ReaderParagraphCommentTarget,
} from '../../../common/comments/chapter-comment-source'
import type { CircleComments } from '../../../common/own-books/circle-comments'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { developerLog } from '../../../core/developer-log'
import { readAs } from '../../../core/latest'
import { find } from '../../../core/registry'
import { BackendApiError } from '../../../net/backend-api-error'
import { asFailure } from '../../../platform/failure'
import type { OwnBook } from './own-book'
import { type OwnChapter, ownChapterOf } from './own-chapter'
import type { ShownRange } from './unit-highlights'
import { paragraphCommentAnchorOf } from './unit-passages'

/** How the server is asked about the comments on the units of an open book, which it ties to stored paragraphs. */
export class OwnCommentSource implements ChapterCommentSource {
  private readonly units = find(personalLibrarySession).units
  /** The words that the reader has selected to say something of them. */
  selected: ShownRange | null = null

  constructor(
    private readonly core: OwnBook,
    private readonly circle: CircleComments,
  ) {}

  of = (target: ReaderParagraphCommentTarget): PlaceCommentSource =>
    target.paragraphId === '' ? this.ofUnit(target) : this.ofParagraph(target)

  /** The stored paragraph that a comment is about, also while it waits to be checked; null for one on the whole unit. */
  async paragraphOf({ chapterId: unitId, map }: OwnChapter, commentId: string): Promise<number | null> {
    const { api, asking, bookId, submissions } = this.circle
    try {
      const published = await asking(api.paragraphComments(bookId, unitId)).ask()
      const comment = published.find((other) => other.commentId === commentId)
      if (comment) return comment.paragraphIndex
      const held = (await submissions('paragraph_comment', unitId).ask()).find(({ id }) => id === commentId)
      const isIt = ({ index }: { readonly index: number }) => protocolParagraphId(unitId, index) === held?.paragraphId
      return (held && map.protocolParagraphs.find(isIt)?.index) ?? null
    } catch (thrown) {
      developerLog('OwnCommentSource', 'nobody knows where a comment stands', asFailure(thrown))
      return null
    }
  }

  private ofUnit({ chapterId: unitId }: ReaderParagraphCommentTarget): PlaceCommentSource {
    const { actions, api, asking, bookId, run, submissions } = this.circle
    return {
      actions,
      list: () => asking(api.unitComments(bookId, unitId)),
      submissions: () => submissions('chapter_comment', unitId),
      create: (body) => run(() => api.createUnitComment(bookId, unitId, body, this.core.sourceLocale.peek())),
    }
  }

  private ofParagraph({ chapterId: unitId, paragraphId }: ReaderParagraphCommentTarget): PlaceCommentSource {
    const { actions, api, asking, bookId, run, submissions } = this.circle
    const paragraphIndex = storedIndexOf(this.core.pages.find(unitId), paragraphId) ?? 0
    const storedId = protocolParagraphId(unitId, paragraphIndex)
    return {
      actions,
      list: (sort) => asking(api.paragraphComments(bookId, unitId, { paragraphIndex, sort })),
      submissions: () =>
        readAs(submissions('paragraph_comment', unitId), (all) =>
          all.flatMap((submission) => (submission.paragraphId === storedId ? { ...submission, paragraphId } : [])),
        ),
      create: async (body) => {
        const place = await this.anchorIn(unitId, paragraphIndex)
        return run(() => api.createParagraphComment(bookId, unitId, place, body, this.core.sourceLocale.peek()))
      },
    }
  }

  /** Comments are tied to the original, also where a translation is read. */
  private async anchorIn(unitId: string, storedIndex: number) {
    const shown = this.core.pages.find(unitId)
    const isOriginal = shown?.unit.view === 'source'
    const original = isOriginal
      ? shown
      : ownChapterOf(await this.units.loadUnit(this.core.bookId, unitId), this.core.sourceLocale.peek())
    const paragraph = original.map.uiSliceForProtocol(storedIndex)?.paragraph
    const whole = paragraph && { paragraphIndex: paragraph.paragraphIndex, start: 0, end: 0 }
    const anchor = whole && paragraphCommentAnchorOf(original.map, (isOriginal && this.selected) || whole)
    if (!anchor) throw new BackendApiError({ code: 'paragraph_content_hash_mismatch', message: '', httpStatus: 409 })
    return anchor
  }

  /** Said when the server finds that a text is old: the original is needed also behind a translation. */
  async renew(unitId: string): Promise<void> {
    const isOriginal = this.core.pages.find(unitId)?.unit.view === 'source'
    const { bookId, refresh } = this.core
    try {
      if (!isOriginal) await this.units.loadUnit(bookId, unitId, { fresh: true })
    } catch (thrown) {
      developerLog('OwnCommentSource', 'the original could not be fetched anew', asFailure(thrown))
    }
    await refresh.chapter(unitId)
  }
}

export const storedIndexOf = (chapter: OwnChapter | null, paragraphId: string): number | null =>
  chapter?.map.uiSlices.find(({ paragraph }) => paragraph.paragraphId === paragraphId)?.protocol.index ?? null

/** What the server calls a paragraph in texts that wait to be checked: a UUID of version 3 without a namespace. */
function protocolParagraphId(unitId: string, index: number): string {
  const bytes = md5(utf8ToBytes(`${unitId}-${index}`))
  bytes[6] = (bytes[6]! & 0x0f) | 0x30
  bytes[8] = (bytes[8]! & 0x3f) | 0x80
  const hex = bytesToHex(bytes)
  return [hex.slice(0, 8), hex.slice(8, 12), hex.slice(12, 16), hex.slice(16, 20), hex.slice(20)].join('-')
}
