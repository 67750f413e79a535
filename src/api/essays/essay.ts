import { type Json, jsonList, jsonString, jsonTrimmed, jsonTrimmedOrNull } from '../../core/json'
import {
  date,
  type Field,
  int,
  intOrNull,
  list,
  looseFlag,
  type ModelOf,
  model,
  object,
  objectOrNull,
  text,
  trimmed,
  trimmedOrNull,
} from '../../core/model'

export type ReaderEssayStatus = 'visible' | 'pending' | 'rejected'

const readStatus = (map: Json): ReaderEssayStatus => {
  const status = jsonTrimmed(map, 'status').toLowerCase()
  return status === 'pending' || status === 'rejected' ? status : 'visible'
}

export const ReaderEssayAuthor = model({
  userId: text('user_id'),
  displayName: text('display_name'),
  avatarUrl: trimmedOrNull('avatar_url'),
})
export interface ReaderEssayAuthor extends ModelOf<typeof ReaderEssayAuthor> {}

export const ReaderEssayTopic = model({
  key: trimmed('key'),
  displayName: (map) => jsonTrimmedOrNull(map, 'display_name') ?? jsonTrimmed(map, 'key'),
})
export interface ReaderEssayTopic extends ModelOf<typeof ReaderEssayTopic> {}

export const essayTopics = list('topics', ReaderEssayTopic, ({ key }) => key !== '')

/** Its bytes are fetched by `ReaderEssayApi.imageBytes`, since not everybody may see them. */
export const ReaderEssayImage = model({
  imageId: text('image_id'),
  url: trimmed('url'),
  width: intOrNull('width'),
  height: intOrNull('height'),
})
export interface ReaderEssayImage extends ModelOf<typeof ReaderEssayImage> {}

export const essayImageOrNull = (key: string) => objectOrNull(key, ReaderEssayImage, ({ url }) => url !== '')

/** What an essay is made of: words and pictures by turns. */
export type ReaderEssayBlock = { readonly text: string } | { readonly image: ReaderEssayImage }

const blocks: Field<readonly ReaderEssayBlock[]> = (map) =>
  jsonList(map, 'blocks', (block): readonly ReaderEssayBlock[] => {
    const words = jsonString(block, 'text')
    if (block.type === 'text') return words.trim() === '' ? [] : [{ text: words }]
    const image = block.type === 'image' ? essayImageOrNull('image')(block) : null
    return image ? [{ image }] : []
  }).flat()

/** A change of a published essay that somebody looks at first, or has refused. */
const PendingEdit = model({ status: readStatus, title: trimmedOrNull('title'), blocks, topics: essayTopics })

export const ReaderEssay = model(
  {
    essayId: text('essay_id'),
    author: object('author', ReaderEssayAuthor),
    title: trimmedOrNull('title'),
    blocks,
    topics: essayTopics,
    status: readStatus,
    likeCount: int('like_count'),
    commentCount: int('comment_count'),
    favoriteCount: int('favorite_count'),
    liked: looseFlag('liked'),
    favorited: looseFlag('favorited'),
    isOwner: looseFlag('is_owner'),
    firstPublishedAt: date('first_published_at'),
    editedAt: date('edited_at'),
    createdAt: date('created_at'),
    pendingEdit: objectOrNull('pending_edit', PendingEdit, ({ status }) => status !== 'visible'),
    /** Its place among the other items of the home feed, where the server gives one. */
    position: intOrNull('position'),
  },
  {
    images: ({ blocks }) => blocks.flatMap((block) => ('image' in block ? [block.image] : [])),
    plainText: ({ blocks }) => blocks.flatMap((block) => ('text' in block ? [block.text.trim()] : [])).join('\n\n'),
    /** What was published and is being looked at again stays as it is until then. */
    canEdit: ({ isOwner, firstPublishedAt, status }) => isOwner && (firstPublishedAt === null || status === 'visible'),
  },
)
export interface ReaderEssay extends ModelOf<typeof ReaderEssay> {}

/** The others lead nowhere. */
export const hasEssayId = ({ essayId }: { readonly essayId: string }) => essayId !== ''
