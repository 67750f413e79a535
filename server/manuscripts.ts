import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import type { Account } from './accounts'
import { imageSize } from './image-size'
import { worksOf } from './library/authors'
import type { Chapter, SentPicture } from './library/chapter'
import { once } from './library/files'
import { type ChangedWorks, hiddenWorks } from './library/library'
import { personOf } from './library/people'
import { readProse } from './library/prose'
import { receptionOf } from './library/reception'
import { daysAgo } from './library/times'
import type { ChapterEntry, Standing, Work } from './library/work'
import { Refusal } from './refusal'

/** One wording of a chapter. */
export interface Revision {
  readonly id: string
  /** Rises with every change. */
  readonly no: number
  readonly status: 'draft' | 'pending' | 'rejected' | 'published' | 'withdrawn' | 'superseded'
  readonly title: string
  readonly body: string
  readonly headerAssetId: string | null
}

export interface WrittenChapter {
  readonly id: string
  /** The newest last. */
  readonly revisions: () => readonly Revision[]
  /** As the library has it, until its author changes it. */
  readonly origin?: ChapterEntry
}

/** A work as its author has it. */
export interface Manuscript {
  /** Its chapters are those that readers see. */
  readonly work: Work
  readonly userId: string
  /** As its author calls the language. */
  readonly sourceLocale: string
  readonly standing: Standing | 'published'
  readonly version: number
  readonly updatedAt: string
  readonly chapters: readonly WrittenChapter[]
}

/** A picture that an author sends for a work. */
export interface WorkAsset {
  readonly id: string
  readonly userId: string
  readonly kind: string
  readonly type: string
  readonly checksum: string
  /** None until it has come. */
  readonly bytes: Uint8Array<ArrayBuffer> | null
}

export const assetPath = '/sent-pictures/'

/** What an author would have to write to get this chapter. */
const wordsOf = (chapter: Chapter | null) => (chapter?.paragraphs ?? []).map(({ body }) => body || '***').join('\n\n')

const fromLibrary = (entry: ChapterEntry): WrittenChapter => ({
  id: entry.id,
  origin: entry,
  revisions: once(() => [
    {
      id: `${entry.id}-1`,
      no: 1,
      status: 'published',
      title: entry.title,
      body: wordsOf(entry.read()),
      headerAssetId: null,
    },
  ]),
})

/** What readers have of a chapter, if anything. */
export const shownRevision = ({ revisions }: WrittenChapter): Revision | null =>
  revisions().findLast(({ status }) => status === 'published') ?? null

export const lastRevision = ({ revisions }: WrittenChapter): Revision => revisions().at(-1)!

/** Works and their chapters in the hands of their authors. What they publish readers get at once. */
export class Manuscripts {
  readonly assets = new Map<string, WorkAsset>()
  private readonly changed = new Map<string, Manuscript | null>()
  /** For the library. */
  changedWorks: ChangedWorks = new Map()

  of({ userId }: Account): readonly Manuscript[] {
    const slug = personOf(userId)?.slug
    const hidden = hiddenWorks().filter(({ published_by }) => published_by && published_by === slug)
    const untouched = [...worksOf(userId), ...hidden].filter(({ id }) => !this.changed.has(id))
    const changed = [...this.changed.values()].flatMap((it) => (it?.userId === userId ? it : []))
    return [...changed, ...untouched.map((work) => firstManuscript(work, userId))]
  }

  required(account: Account, workId: string): Manuscript {
    const found = this.of(account).find(({ work }) => work.id === workId)
    if (!found) throw new Refusal(404, 'not_found')
    return found
  }

  /** Keeps the changed manuscript; readers see it as it now is. */
  put(changed: Manuscript): Manuscript {
    const isOut = changed.standing === 'published'
    const entries = once(() => (isOut ? shownChapters(changed) : changed.chapters).map(this.entryOf(changed.work)))
    const manuscript: Manuscript = {
      ...changed,
      work: { ...changed.work, made: undefined, chapters: entries },
      version: changed.version + 1,
      updatedAt: new Date().toISOString(),
    }
    this.changed.set(changed.work.id, manuscript)
    this.changedWorks = new Map(this.changedWorks).set(changed.work.id, isOut ? manuscript.work : null)
    return manuscript
  }

  remove({ work }: Manuscript): void {
    this.changed.set(work.id, null)
    this.changedWorks = new Map(this.changedWorks).set(work.id, null)
  }

  /** A picture that has come, and belongs to the account. */
  requiredAsset({ userId }: Account, id: string): WorkAsset {
    const asset = this.assets.get(id)
    if (asset?.userId !== userId || !asset.bytes) throw new Refusal(404, 'asset_not_found')
    return asset
  }

  private entryOf =
    (work: Work) =>
    (chapter: WrittenChapter, index: number): ChapterEntry => {
      const no = index + 1
      const { id, origin } = chapter
      if (origin) return origin.no === no ? origin : { ...origin, no }
      const { title, body, headerAssetId } = shownRevision(chapter) ?? lastRevision(chapter)
      const read = once((): Chapter => {
        // Who types a text begins a new paragraph with every new line.
        const { paragraphs } = readProse(`#\n\n${body.replace(/\n+/g, '\n\n')}`)
        const sentPictures = [...this.assets.values()].flatMap((asset): readonly SentPicture[] => {
          const { bytes } = asset
          const digest = bytes && bytesToHex(sha256(bytes))
          const isHeader = asset.id === headerAssetId
          if (!digest || !(isHeader || body.includes(digest))) return []
          const size = imageSize(bytes) ?? { width: 4, height: 3 }
          return [{ path: assetPath + asset.id, sha256: isHeader ? null : digest, ...size }]
        })
        return { id, work: work.name, chapter_no: no, title, locale: work.language, paragraphs, sentPictures }
      })
      return { id, no, title, read: (locale = work.language) => (locale === work.language ? read() : null) }
    }
}

function firstManuscript(work: Work, userId: string): Manuscript {
  return {
    work,
    userId,
    sourceLocale: work.language,
    standing: work.standing ?? 'published',
    version: 1,
    updatedAt: daysAgo(receptionOf(work).age / 10),
    chapters: work.chapters().map((entry) => {
      const chapter = fromLibrary(entry)
      const isOut = !work.standing || work.standing === 'archived'
      if (isOut) return chapter
      return {
        ...chapter,
        revisions: once(() => chapter.revisions().map((it) => ({ ...it, status: 'draft' as const }))),
      }
    }),
  }
}

/** A chapter comes out only when the one before it is out. */
export function shownChapters({ chapters }: Manuscript): readonly WrittenChapter[] {
  const firstMissing = chapters.findIndex((chapter) => !chapter.origin && !shownRevision(chapter))
  return firstMissing < 0 ? chapters : chapters.slice(0, firstMissing)
}
