import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import type { Context } from 'hono'
import type { Area } from '../area'
import { barePicture } from '../bare-picture'
import { doneOnce } from '../done-once'
import type { Manuscripts } from '../manuscripts'
import { readBookFile } from '../own-books/book-file'
import { pageOf } from '../paging'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText, textIn } from '../request'
import { appendChapters } from './author-works'

interface ImportedChapter {
  readonly id: string
  readonly title: string
  readonly body: string
  readonly included: boolean
  readonly revision: number
}

/** A book file that is being taken apart into chapters. */
export interface ImportSession {
  readonly id: string
  readonly userId: string
  readonly format: string
  readonly isOneChapter: boolean
  readonly targetWorkId: string | null
  readonly fileName: string
  readonly file: Buffer<ArrayBuffer>
  readonly status: 'created' | 'uploaded' | 'parsing' | 'ready' | 'failed'
  readonly chapters: readonly ImportedChapter[]
  /** As the file says it; empty where it doesn't. */
  readonly title: string
  readonly author: string
}

type Found = Pick<ImportSession, 'chapters' | 'title' | 'author'>

const path = '/api/v1/author/import-sessions'

const digestOf = (bytes: Uint8Array) => bytesToHex(sha256(bytes))

/** A line that begins a chapter, in a text that has no other marks. */
const heading = /^(?:#{1,2}\s+\S.*|第\s*[0-9零一二三四五六七八九十百千两]+\s*[章回节].*|chapter\s+\S+.*)$/i

const chapterOf = (title: string, text: string): readonly ImportedChapter[] => {
  const body = text.trim()
  return body === '' ? [] : [{ id: crypto.randomUUID(), title, body, included: true, revision: 1 }]
}

/** What was found in the file; no chapters in one that can't be read. */
function contentOf(session: ImportSession, manuscripts: Manuscripts): Found {
  const nothing = { title: '', author: '', chapters: [] }
  try {
    if (session.format === 'epub') return readEpub(session, manuscripts)
    return ['txt', 'md'].includes(session.format) ? { ...nothing, chapters: chaptersIn(session) } : nothing
  } catch {
    // A damaged archive fails anywhere.
    return nothing
  }
}

/** Its pictures wait with those that authors send themselves. What works can't show is left out. */
function readEpub({ file, userId }: ImportSession, { assets }: Manuscripts): Found {
  const book = readBookFile('epub', file)
  const references = new Map<string, string>()
  for (const { sha256: digest, bytes: found } of book.pictures) {
    const picture = barePicture(found)
    if (!picture) continue
    const checksum = digestOf(picture.bytes)
    const asset = { ...picture, id: crypto.randomUUID(), userId, kind: 'chapter_body', checksum }
    assets.set(asset.id, asset)
    references.set(digest, checksum)
  }
  const named = (_: string, words: string, digest: string) =>
    references.has(digest) ? `![${words}](varnel-epub:${references.get(digest)})` : ''
  const chapters = book.chapters.flatMap(({ title, body }) =>
    chapterOf(title, body.replace(/!\[([^\]\n]*)\]\(varnel-epub:(\w+)\)/g, named)),
  )
  return { title: book.title, author: book.author, chapters }
}

function chaptersIn({ file, isOneChapter }: ImportSession): readonly ImportedChapter[] {
  const text = new TextDecoder().decode(file)
  const found: { title: string; lines: string[] }[] = []
  for (const line of text.split(/\r?\n/)) {
    if (!isOneChapter && heading.test(line.trim())) found.push({ title: line.replace(/^#+\s*/, '').trim(), lines: [] })
    else if (found.length > 0) found.at(-1)!.lines.push(line)
    else if (line.trim() !== '') found.push({ title: '', lines: [line] })
  }
  return found.flatMap(({ title, lines }) => chapterOf(title, lines.join('\n')))
}

export const authorImportsArea: Area = (app, state) => {
  const put = (session: ImportSession): ImportSession => {
    state.importSessions.set(session.id, session)
    return session
  }

  function parsed(session: ImportSession): ImportSession {
    const found = contentOf(session, state.manuscripts)
    return put({ ...session, ...found, status: found.chapters.length > 0 ? 'ready' : 'failed' })
  }

  function required(c: Context): ImportSession {
    const session = state.importSessions.get(c.req.param('id') ?? '')
    if (session?.userId !== requiredAccount(c, state).userId) throw new Refusal(404, 'import_session_gone')
    return session
  }

  function requiredChapter(c: Context, { chapters }: ImportSession): ImportedChapter {
    const chapter = chapters.find(({ id }) => id === c.req.param('chapterId'))
    if (!chapter) throw new Refusal(404, 'not_found')
    return chapter
  }

  const answer = (session: ImportSession) => ({
    session_id: session.id,
    status: session.status,
    format: session.format,
    original_file_name: session.fileName,
    suggested_title: session.title || session.fileName.replace(/\.\w+$/, ''),
    suggested_author: session.author,
    suggested_language: session.chapters.some(({ body }) => /\p{Script=Han}/u.test(body)) ? 'zh-Hans' : 'en',
    target_work_id: session.targetWorkId,
    error_code: session.status === 'failed' ? 'import_parse_failed' : null,
  })

  const entry = ({ id, title, body, included, revision }: ImportedChapter) => ({
    chapter_draft_id: id,
    title,
    included,
    revision,
    display_count: [...body].length,
  })

  app.get(path, (c) => {
    const { userId } = requiredAccount(c, state)
    const targetWorkId = c.req.query('target_work_id')
    const own = [...state.importSessions.values()].filter((it) => it.userId === userId && it.status === 'ready')
    return c.json({ items: own.filter((it) => it.targetWorkId === targetWorkId).map(answer) })
  })

  app.post(path, async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const targetWorkId = textIn(body, 'target_work_id') || null
    if (targetWorkId) state.manuscripts.required(account, targetWorkId)
    const session = put({
      id: crypto.randomUUID(),
      userId: account.userId,
      format: requiredText(body, 'format'),
      isOneChapter: textIn(body, 'parse_mode') === 'single_chapter',
      targetWorkId,
      fileName: '',
      file: Buffer.alloc(0),
      status: 'created',
      title: '',
      author: '',
      chapters: [],
    })
    return c.json(answer(session), 201)
  })

  /** A long book takes a moment: it is ready when it is asked for again. */
  app.get(`${path}/:id`, (c) => {
    const session = required(c)
    if (session.status !== 'parsing') return c.json(answer(session))
    return c.json(answer(parsed(session)))
  })

  app.put(`${path}/:id/content`, async (c) => {
    const session = required(c)
    const file = (await c.req.formData()).get('file')
    if (!(file instanceof File)) throw new Refusal(400, 'field_required', { field: 'file' })
    const bytes = new Uint8Array(await file.arrayBuffer())
    if (digestOf(bytes) !== c.req.query('checksum_sha256')) throw new Refusal(400, 'invalid_value')
    put({ ...session, fileName: file.name, file: Buffer.from(bytes), status: 'uploaded' })
    return c.body(null, 204)
  })

  app.post(`${path}/:id/parse`, (c) => {
    const session = required(c)
    const isLong = session.file.length > 20_000
    return c.json(answer(isLong ? put({ ...session, status: 'parsing' }) : parsed(session)))
  })

  app.get(`${path}/:id/chapters`, (c) => {
    const { items, next_cursor } = pageOf(c, required(c).chapters, ({ id }) => id)
    return c.json({ items: items.map(entry), next_cursor })
  })

  app.get(`${path}/:id/chapters/:chapterId`, (c) => {
    const chapter = requiredChapter(c, required(c))
    return c.json({ ...entry(chapter), body: chapter.body })
  })

  app.get(`${path}/:id/chapters/:chapterId/images/:digest`, (c) => {
    const { body } = requiredChapter(c, required(c))
    const digest = c.req.param('digest')
    const asset = [...state.manuscripts.assets.values()].find(({ checksum }) => checksum === digest)
    if (!asset?.bytes || !body.includes(digest)) throw new Refusal(404, 'not_found')
    return c.body(asset.bytes, 200, { 'content-type': asset.type })
  })

  app.put(`${path}/:id/chapters/:chapterId`, async (c) => {
    const body = await bodyOf(c)
    const session = required(c)
    const former = requiredChapter(c, session)
    if (body.expected_revision !== former.revision) throw new Refusal(409, 'import_chapter_changed')
    const words = { title: textIn(body, 'title'), body: requiredText(body, 'body'), included: body.included !== false }
    const chapter = { ...former, ...words, revision: former.revision + 1 }
    put({ ...session, chapters: session.chapters.map((it) => (it === former ? chapter : it)) })
    return c.json(entry(chapter))
  })

  app.post('/api/v1/author/works/:workId/chapter-batches', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const workId = c.req.param('workId')
    const appended = doneOnce(c, state, account, body, () => {
      const session = state.importSessions.get(requiredText(body, 'import_session_id'))
      if (session?.userId !== account.userId) throw new Refusal(410, 'import_session_gone')
      const wanted = Array.isArray(body.chapters) ? body.chapters : []
      const chapters = wanted.map((it) => {
        const chapter = session.chapters.find(({ id }) => id === it?.chapter_draft_id)
        if (chapter?.revision !== it?.expected_revision) throw new Refusal(409, 'import_chapter_changed')
        return chapter!
      })
      if (chapters.length === 0) throw new Refusal(400, 'field_required', { field: 'chapters' })
      const ids = appendChapters(state, state.manuscripts.required(account, workId), chapters)
      state.importSessions.delete(session.id)
      return { chapter_ids: ids }
    })
    return c.json(appended, 201)
  })
}
