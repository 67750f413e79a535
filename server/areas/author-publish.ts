import type { Account } from '../accounts'
import type { Area } from '../area'
import { doneOnce } from '../done-once'
import { works } from '../library/library'
import { personOf } from '../library/people'
import type { Access, Work } from '../library/work'
import { assetPath, type Manuscript, type Revision } from '../manuscripts'
import { reviewStateOf } from '../moderation'
import { Refusal } from '../refusal'
import { type Body, bodyOf, requiredAccount, requiredText, textIn } from '../request'
import type { State } from '../state'
import { isTooLong, tagOf } from './author-works'

const partOf = (body: Body, field: string): Body => {
  const part = body[field]
  if (typeof part !== 'object' || part === null) throw new Refusal(400, 'field_required', { field })
  return part as Body
}

const textsIn = (body: Body, field: string): readonly string[] => {
  const texts = body[field]
  return Array.isArray(texts) ? texts.filter((text) => typeof text === 'string') : []
}

/** What is written in the command, or the first of an imported book's chapters, which then belongs to the work. */
function firstChapter(state: State, account: Account, workId: string, locale: string, command: Body): Revision {
  const first = partOf(command, 'first_chapter')
  const draftId = textIn(first, 'import_draft_id')
  const revision = { id: crypto.randomUUID(), no: 1, status: 'published' } as const
  if (draftId === '') {
    const [title, body] = [requiredText(first, 'title'), requiredText(first, 'source_markdown')]
    if (isTooLong(body, locale)) throw new Refusal(400, 'value_too_long', { field: 'source_markdown' })
    const headerAssetId = textIn(first, 'header_asset_id') || null
    if (headerAssetId) state.manuscripts.requiredAsset(account, headerAssetId)
    return { ...revision, title, body, headerAssetId }
  }
  const session = [...state.importSessions.values()].find(({ chapters }) => chapters.some(({ id }) => id === draftId))
  if (session?.userId !== account.userId) throw new Refusal(410, 'import_session_gone')
  if (session.targetWorkId) throw new Refusal(409, 'import_session_bound')
  const chapters = session.chapters.filter(({ id }) => id !== draftId)
  state.importSessions.set(session.id, { ...session, targetWorkId: workId, chapters })
  const { title, body } = session.chapters.find(({ id }) => id === draftId)!
  return { ...revision, title, body, headerAssetId: null }
}

function accessOf(
  source: string,
  { chapter_price_coins, work_unlock_price_coins }: Body,
): Pick<Work, 'access' | 'price'> {
  const price = Number(chapter_price_coins ?? work_unlock_price_coins ?? 0)
  const access: Access = source === 'public_domain' ? 'public_domain' : 'free'
  return price > 0 ? { access: chapter_price_coins ? 'coins_chapter' : 'coins_work', price } : { access }
}

function published(state: State, account: Account, command: Body): Manuscript {
  const id = crypto.randomUUID()
  const title = requiredText(command, 'title')
  const sourceLocale = requiredText(command, 'source_locale')
  const rights = partOf(command, 'rights')
  const source = requiredText(rights, 'type')
  if (source === 'author_owned' && rights.declaration_accepted !== true) throw new Refusal(400, 'field_required')
  const cover = textIn(command, 'cover_asset_id')
  if (cover) state.manuscripts.requiredAsset(account, cover)
  const attribution = command.attribution as Body | undefined
  const chapter = firstChapter(state, account, id, sourceLocale, command)
  const outcome = reviewStateOf(`${title} ${chapter.title} ${chapter.body}`)
  return state.manuscripts.put({
    work: {
      id,
      name: id,
      ...(cover && { sentCover: assetPath + cover }),
      title,
      author: textIn(attribution ?? {}, 'original_author') || account.displayName,
      published_by: personOf(account.userId)?.slug,
      language: tagOf[sourceLocale] ?? sourceLocale.toLowerCase(),
      summary: '',
      genres: textsIn(command, 'category_keys'),
      tags: { form: textIn(command, 'form_key'), content: textsIn(command, 'content_keys') },
      status: textIn(command, 'work_form') === 'single' ? 'completed' : 'serializing',
      ...accessOf(source, partOf(command, 'commercial')),
      ...(attribution && { attribution: 'unclaimed' }),
      renown: 0,
      chapters: () => [],
      translatedInto: () => [],
    },
    userId: account.userId,
    sourceLocale,
    standing: outcome === 'published' ? 'published' : 'in_review',
    version: 0,
    updatedAt: '',
    chapters: [{ id: crypto.randomUUID(), revisions: () => [chapter] }],
  })
}

/** New works, each published once. */
export const authorPublishArea: Area = (app, state) => {
  app.post('/api/v1/author/publish', async (c) => {
    const account = requiredAccount(c, state)
    const command = await bodyOf(c)
    const answer = doneOnce(c, state, account, command, () => {
      const { work, standing, chapters, updatedAt } = published(state, account, command)
      const isOut = standing === 'published'
      return {
        work_id: work.id,
        chapter_id: chapters[0]!.id,
        publication_status: isOut ? 'published' : 'review_hold',
        reader_visibility: isOut ? 'public' : 'private',
        review_status: isOut ? 'post_publish_sampling' : 'pre_publish_hold',
        published_at: isOut ? updatedAt : null,
      }
    })
    return c.json(answer, 201)
  })

  app.get('/api/v1/author/public-domain/duplicates', (c) => {
    requiredAccount(c, state)
    const title = (c.req.query('title') ?? '').trim().toLowerCase()
    const same = works().filter((work) => work.access === 'public_domain' && work.title.toLowerCase() === title)
    return c.json({ items: same.map((work) => ({ work_id: work.id, title: work.title, author_name: work.author })) })
  })
}
