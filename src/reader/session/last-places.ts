import { jsonDouble, jsonInt, jsonMap, jsonString, jsonStringList } from '../../core/json'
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

/** Each work has a record of its own: it is written at once, even as the last thing that a page does. */
const placeIn = (workId: string): AccountRecord<ReaderLastPlace | null> => ({
  key: `reader.place.${workId}`,
  fromJson(json) {
    const map = jsonMap(json)
    const anchor = jsonMap(map, 'anchor')
    const share = readShare(map)
    if (share.chapterId === '') return null
    return {
      ...share,
      anchor: { paragraphIndex: jsonInt(anchor, 'paragraphIndex'), charStart: jsonInt(anchor, 'charStart') },
      isFinished: map.isFinished === true,
      savedAt: jsonInt(map, 'savedAt'),
      sent: map.sent ? readShare(jsonMap(map, 'sent')) : null,
    }
  },
})

/** The works that have such a record, the last opened first. */
const works: AccountRecord<readonly string[]> = {
  key: 'reader.places',
  fromJson: (json) => jsonStringList({ json }, 'json'),
}
const mostWorks = 300

const readShare = (map: Readonly<Record<string, unknown>>): ReaderChapterShare => ({
  chapterId: jsonString(map, 'chapterId'),
  share: jsonDouble(map, 'share'),
})

/**
 * The last place in each work, kept by account on the device: a work opens there at once, with a network or without. The
 * server learns of it as soon as it can be reached.
 */
export const ReaderLastPlaces = {
  of: (storage: LocalStorageService, workId: string): ReaderLastPlace | null => storage.readRecord(placeIn(workId)),

  save(storage: LocalStorageService, workId: string, place: Omit<ReaderLastPlace, 'savedAt' | 'sent'>): void {
    const former = ReaderLastPlaces.of(storage, workId)
    storage.writeRecord(placeIn(workId), { ...place, savedAt: Date.now(), sent: former?.sent ?? null })
    const opened = storage.readRecord(works)
    if (opened[0] === workId) return
    const others = opened.filter((id) => id !== workId)
    for (const id of others.slice(mostWorks - 1)) storage.writeRecord(placeIn(id), null)
    storage.changeRecord(works, (ids) => [workId, ...ids.filter((id) => id !== workId)].slice(0, mostWorks))
  },

  markSent(storage: LocalStorageService, workId: string, sent: ReaderChapterShare): void {
    const place = ReaderLastPlaces.of(storage, workId)
    if (place) storage.writeRecord(placeIn(workId), { ...place, sent })
  },
}

/** Shares are worked out by the server in its own way. */
export const isSameShare = (a: ReaderChapterShare | null, b: ReaderChapterShare): boolean =>
  a?.chapterId === b.chapterId && Math.abs(a.share - b.share) < 0.02
