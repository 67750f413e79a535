import { jsonIntOrNull, jsonList, jsonMap, jsonTrimmedOrNull } from '../../core/json'
import {
  date,
  type Field,
  flag,
  int,
  intOrNull,
  looseFlag,
  type ModelOf,
  model,
  object,
  objectOrNull,
  pageOf,
  text,
  textOrNull,
  trimmedOrNull,
} from '../../core/model'
import { canToggleCommentSource } from '../../core/projected-locale'
import { bodyOrSource, reviewState } from '../comments/comment'
import { CollectionDiscussionStatus } from './collection-detail'

/** Counts that some answers give under an older name. */
const count =
  (key: string, older: string): Field<number> =>
  (map) =>
    jsonIntOrNull(map, key) ?? jsonIntOrNull(map, older) ?? 0

/** A post or a reply in a booklist's discussion. */
export const ReaderBooklistDiscussionPost = model(
  {
    id: text('id'),
    /** The first line is a title. */
    hasTitle: looseFlag('has_title'),
    memberLevel: intOrNull('member_level'),
    replyToPostId: textOrNull('reply_to_post_id'),
    replyToUserId: textOrNull('reply_to_user_id'),
    replyToDisplayName: trimmedOrNull('reply_to_user'),
    /** Of a reply: the post that its thread began with. */
    parentPostId: textOrNull('parent_post_id'),
    userId: text('user_id'),
    userDisplayName: text('user'),
    userAvatarUrl: textOrNull('avatar_url'),
    body: bodyOrSource,
    sourceBody: textOrNull('source_body'),
    sourceLocale: (map) => jsonTrimmedOrNull(map, 'source_locale') ?? jsonTrimmedOrNull(map, 'locale'),
    projectionStatus: textOrNull('projection_status'),
    likeCount: count('like_count', 'likes'),
    replyCount: count('reply_count', 'replies'),
    liked: looseFlag('liked'),
    createdAt: date('created_at'),
    editedAt: date('edited_at'),
    status: reviewState('status'),
    /** The first replies, as a list of posts shows them. */
    replyPreview: (map): readonly ReaderBooklistDiscussionPost[] =>
      jsonList(map, 'reply_preview', ReaderBooklistDiscussionPost),
  },
  {
    hasSourceToggle: ({ body, projectionStatus, sourceBody }) =>
      canToggleCommentSource(body, projectionStatus, sourceBody),
  },
)
export interface ReaderBooklistDiscussionPost extends ModelOf<typeof ReaderBooklistDiscussionPost> {}

const longestTitle = 60

/** A post's title, where the first line is one, and the rest. */
export function discussionTextOf({ hasTitle }: Pick<ReaderBooklistDiscussionPost, 'hasTitle'>, body: string) {
  const [firstLine = '', ...rest] = body.split('\n')
  const title = firstLine.trim()
  if (!hasTitle || title === '' || [...title].length > longestTitle) return { title: null, content: body }
  return { title, content: rest.join('\n').trim() }
}

const Highlights = model({
  rulesText: textOrNull('rules_text'),
  pinnedPostId: textOrNull('pinned_post_id'),
  canEdit: flag('can_edit'),
})
export interface CollectionDiscussionHighlights extends ModelOf<typeof Highlights> {}

export const ReaderBooklistDiscussionListResponse = model({
  ...pageOf(ReaderBooklistDiscussionPost),
  highlights: objectOrNull('highlights', Highlights),
})
export interface ReaderBooklistDiscussionListResponse extends ModelOf<typeof ReaderBooklistDiscussionListResponse> {}

/** How far a booklist is from what it takes to open a discussion. */
const Threshold = model({ current: int('current'), met: looseFlag('met'), required: int('required') })

const threshold = (name: string) => object('thresholds', object(name, Threshold))

export const CollectionDiscussionOpening = model({
  status: (map) => CollectionDiscussionStatus.read(map, 'status', false),
  canApply: looseFlag('can_apply'),
  /** Such as "not_public". */
  applyBlockedReason: textOrNull('apply_blocked_reason'),
  items: threshold('items'),
  subscribers: threshold('subscribers'),
  shares: threshold('shares'),
  existingPostCount: int('existing_post_count'),
  /** Why the last application was refused; null when it wasn't. */
  rejection: (map) => {
    const application = jsonMap(map, 'latest_application')
    return application.status === 'rejected' ? Reason(application) : null
  },
  closure: object('operator_closure', (closure) => Reason(closure)),
})
export interface CollectionDiscussionOpening extends ModelOf<typeof CollectionDiscussionOpening> {}

const Reason = model({ reasonCode: textOrNull('reason_code'), note: trimmedOrNull('note') })
