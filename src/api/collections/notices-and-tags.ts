/*
 * Describes the answers about a booklist's notices and local tags, so that raw maps become typed
 * values. Each list model joins the shared flags of `managed` to its own items.
 */
import { date, looseFlag, type ModelOf, model, objects, text, texts } from '../../core/model'

export const CollectionNotice = model({
  noticeId: text('notice_id'),
  title: text('title'),
  body: text('body'),
  publishedAt: date('published_at'),
  editedAt: date('edited_at'),
})
export interface CollectionNotice extends ModelOf<typeof CollectionNotice> {}

/** A group of works within one booklist. */
export const CollectionLocalTag = model({ tagId: text('tag_id'), name: text('name'), workIds: texts('work_ids') })
export interface CollectionLocalTag extends ModelOf<typeof CollectionLocalTag> {}

/**
 * Spread into both list models, so the two flags stand beside `items` and speak for the whole
 * list, not for one entry.
 */
const managed = { enabled: looseFlag('enabled'), canManage: looseFlag('can_manage') }

/** The newest notice comes first. */
export const CollectionNoticeList = model({ ...managed, items: objects('items', CollectionNotice) })
export interface CollectionNoticeList extends ModelOf<typeof CollectionNoticeList> {}

export const CollectionLocalTagList = model({ ...managed, items: objects('items', CollectionLocalTag) })
export interface CollectionLocalTagList extends ModelOf<typeof CollectionLocalTagList> {}
