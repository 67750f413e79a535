import { jsonMap, jsonStringList } from '../../core/json'
import { double, flag, int, type ModelOf, model, object, objectOrNull, text } from '../../core/model'
import type { AccountRecord } from '../../core/storage/account-record'
import type { LocalStorageService } from '../../core/storage/local-storage-service'

const share = { chapterId: text('chapterId'), share: double('share') }
const ChapterShare = model(share)
/** A place as the server knows it: so much of a chapter has been read. */
export interface ReaderChapterShare extends ModelOf<typeof ChapterShare> {}

const LastPlace = model({
  ...share,
  anchor: object('anchor', model({ paragraphIndex: int('paragraphIndex'), charStart: int('charStart') })),
  isFinished: flag('isFinished'),
  savedAt: int('savedAt'),
  /** The last place that the server took from this device, in its own measure where it told; it may be an older one. */
  sent: objectOrNull('sent', ChapterShare),
  /** The last place that set out for the server. When the page went before the answer came, it may have arrived. */
  underWay: objectOrNull('underWay', ChapterShare),
  /** Whether the one that the server took is this very place, so that any other that the server tells comes from elsewhere. */
  isSent: flag('isSent'),
})
/** Where this device last saw an account in a work. */
export interface ReaderLastPlace extends ModelOf<typeof LastPlace> {}

/** Each work has a record of its own: it is written at once, even as the last thing that a page does. */
const placeIn = (workId: string): AccountRecord<ReaderLastPlace | null> => ({
  key: `reader.place.${workId}`,
  fromJson(json) {
    const place = LastPlace(jsonMap(json))
    return place.chapterId === '' ? null : place
  },
})

/** The works that have such a record, the last opened first. */
const works: AccountRecord<readonly string[]> = {
  key: 'reader.places',
  fromJson: (json) => jsonStringList({ json }, 'json'),
}
const mostWorks = 300
/** So many may have been read since the server was last asked. */
const mostRecent = 20

/**
 * The last place in each work, kept by account on the device: a work opens there at once, with a network or without. The
 * server learns of it as soon as it can be reached.
 */
export const ReaderLastPlaces = {
  of: (storage: LocalStorageService, workId: string): ReaderLastPlace | null => storage.readRecord(placeIn(workId)),

  /** When the works were last read here that were opened last, in milliseconds. */
  recentTimes(storage: LocalStorageService): Map<string, number> {
    const times = new Map<string, number>()
    for (const workId of storage.readRecord(works).slice(0, mostRecent)) {
      const place = ReaderLastPlaces.of(storage, workId)
      if (place) times.set(workId, place.savedAt)
    }
    return times
  },

  save(
    storage: LocalStorageService,
    workId: string,
    place: Omit<ReaderLastPlace, 'savedAt' | 'sent' | 'underWay' | 'isSent'>,
  ): void {
    const { sent = null, underWay = null } = ReaderLastPlaces.of(storage, workId) ?? {}
    storage.writeRecord(placeIn(workId), { ...place, savedAt: Date.now(), sent, underWay, isSent: false })
    const opened = storage.readRecord(works)
    if (opened[0] === workId) return
    const others = opened.filter((id) => id !== workId)
    for (const id of others.slice(mostWorks - 1)) storage.writeRecord(placeIn(id), null)
    storage.changeRecord(works, (ids) => [workId, ...ids.filter((id) => id !== workId)].slice(0, mostWorks))
  },

  markUnderWay(storage: LocalStorageService, workId: string, underWay: ReaderChapterShare): void {
    const place = ReaderLastPlaces.of(storage, workId)
    if (place) storage.writeRecord(placeIn(workId), { ...place, underWay })
  },

  /** `told`: how much of the chapter that is for the server, which may measure in another text. */
  markSent(storage: LocalStorageService, workId: string, own: ReaderChapterShare, told: number | null): void {
    const place = ReaderLastPlaces.of(storage, workId)
    if (!place) return
    const isSent = told !== null && place.chapterId === own.chapterId && place.share === own.share
    storage.writeRecord(placeIn(workId), { ...place, sent: { ...own, share: told ?? own.share }, isSent })
  },
}

/** Shares are worked out by the server in its own way. */
export const isSameShare = (a: ReaderChapterShare | null, b: ReaderChapterShare): boolean =>
  a?.chapterId === b.chapterId && Math.abs(a.share - b.share) < 0.02
