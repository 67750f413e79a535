import { jsonDouble, jsonInt, jsonMap, jsonString } from '../../core/json'
import type { AccountRecord } from '../../core/storage/account-record'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import type { ReaderPageAnchor } from '../engine/values/page-anchor'

/** A place as the server knows it: so much of a chapter has been read. */
export interface ReaderChapterShare {
  readonly chapterId: string
  readonly share: number
}

/** Where this device last saw an account in a work. */
export interface ReaderLastPlace extends ReaderChapterShare {
  readonly anchor: ReaderPageAnchor
  readonly isFinished: boolean
  readonly savedAt: number
  /** The last place that the server took from this device; it may be an older one. */
  readonly sent: ReaderChapterShare | null
}

type Places = Readonly<Record<string, ReaderLastPlace>>

const mostWorks = 300

const record: AccountRecord<Places> = {
  key: 'reader.places',
  fromJson: (json) =>
    Object.fromEntries(
      Object.entries(jsonMap(json)).map(([workId, value]) => {
        const map = jsonMap(value)
        const anchor = jsonMap(map, 'anchor')
        return [
          workId,
          {
            ...readShare(map),
            anchor: { paragraphIndex: jsonInt(anchor, 'paragraphIndex'), charStart: jsonInt(anchor, 'charStart') },
            isFinished: map.isFinished === true,
            savedAt: jsonInt(map, 'savedAt'),
            sent: map.sent ? readShare(jsonMap(map, 'sent')) : null,
          },
        ]
      }),
    ),
}

const readShare = (map: Readonly<Record<string, unknown>>): ReaderChapterShare => ({
  chapterId: jsonString(map, 'chapterId'),
  share: jsonDouble(map, 'share'),
})

/**
 * The last place in each work, kept by account on the device: a work opens there at once, with a network or without. The
 * server learns of it as soon as it can be reached.
 */
export const ReaderLastPlaces = {
  of: (storage: LocalStorageService, workId: string): ReaderLastPlace | null =>
    storage.readRecord(record)[workId] ?? null,

  save(storage: LocalStorageService, workId: string, place: Omit<ReaderLastPlace, 'savedAt' | 'sent'>): void {
    storage.changeRecord(record, (places) => {
      const { [workId]: former, ...others } = places
      const newest = Object.entries(others).sort(([, a], [, b]) => b.savedAt - a.savedAt)
      return {
        [workId]: { ...place, savedAt: Date.now(), sent: former?.sent ?? null },
        ...Object.fromEntries(newest.slice(0, mostWorks - 1)),
      }
    })
  },

  markSent(storage: LocalStorageService, workId: string, sent: ReaderChapterShare): void {
    storage.changeRecord(record, (places) => {
      const place = places[workId]
      return place ? { ...places, [workId]: { ...place, sent } } : places
    })
  },
}

/** Shares are worked out by the server in its own way. */
export const isSameShare = (a: ReaderChapterShare | null, b: ReaderChapterShare): boolean =>
  a?.chapterId === b.chapterId && Math.abs(a.share - b.share) < 0.02
