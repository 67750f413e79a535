import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import type { Context } from 'hono'
import type { Area } from '../area'
import { doneOnce } from '../done-once'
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
  readonly text: string
  readonly status: 'created' | 'uploaded' | 'parsing' | 'ready' | 'failed'
  readonly chapters: readonly ImportedChapter[]
}

const path = '/api/v1/author/import-sessions'

/** A line that begins a chapter, in a text that has no other marks. */
const heading = /^(?:#{1,2}\s+\S.*|第\s*[0-9零一二三四五六七八九十百千两]+\s*[章回节].*|chapter\s+\S+.*)$/i

function chaptersIn({ text, isOneChapter }: ImportSession): readonly ImportedChapter[] {
  const found: { title: string; lines: string[] }[] = []
  for (const line of text.split(/\r?\n/)) {
    if (!isOneChapter && heading.test(line.trim())) found.push({ title: line.replace(/^#+\s*/, '').trim(), lines: [] })
    else if (found.length > 0) found.at(-1)!.lines.push(line)
    else if (line.trim() !== '') found.push({ title: '', lines: [line] })
  }
  return found.flatMap(({ title, lines }) => {
    const body = lines.join('\n').trim()
    return body === '' ? [] : { id: crypto.randomUUID(), title, body, included: true, revision: 1 }
  })
}

export const authorImportsArea: Area = (app, state) => {
  const put = (session: ImportSession): ImportSession => {
    state.importSessions.set(session.id, session)
    return session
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
    suggested_title: session.fileName.replace(/\.\w+$/, ''),
    suggested_author: '',
    suggested_language: /\p{Script=Han}/u.test(session.text) ? 'zh-Hans' : 'en',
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
      text: '',
      status: 'created',
      chapters: [],
    })
    return c.json(answer(session), 201)
  })

  /** A long book takes a moment: it is ready when it is asked for again. */
  app.get(`${path}/:id`, (c) => {
    const session = required(c)
    if (session.status !== 'parsing') return c.json(answer(session))
    const chapters = chaptersIn(session)
    return c.json(answer(put({ ...session, chapters, status: chapters.length > 0 ? 'ready' : 'failed' })))
  })

  app.put(`${path}/:id/content`, async (c) => {
    const session = required(c)
    const file = (await c.req.formData()).get('file')
    if (!(file instanceof File)) throw new Refusal(400, 'field_required', { field: 'file' })
    const bytes = new Uint8Array(await file.arrayBuffer())
    if (bytesToHex(sha256(bytes)) !== c.req.query('checksum_sha256')) throw new Refusal(400, 'invalid_value')
    put({ ...session, fileName: file.name, text: new TextDecoder().decode(bytes), status: 'uploaded' })
    return c.body(null, 204)
  })

  app.post(`${path}/:id/parse`, (c) => {
    const session = required(c)
    const isReadable = ['txt', 'md'].includes(session.format)
    const isLong = session.text.length > 20_000
    const chapters = isReadable && !isLong ? chaptersIn(session) : []
    const status = isReadable && isLong ? 'parsing' : chapters.length > 0 ? 'ready' : 'failed'
    return c.json(answer(put({ ...session, chapters, status })))
  })

  app.get(`${path}/:id/chapters`, (c) => {
    const { items, next_cursor } = pageOf(c, required(c).chapters, ({ id }) => id)
    return c.json({ items: items.map(entry), next_cursor })
  })

  app.get(`${path}/:id/chapters/:chapterId`, (c) => {
    const chapter = requiredChapter(c, required(c))
    return c.json({ ...entry(chapter), body: chapter.body })
  })

  app.put(`${path}/:id/chapters/:chapterId`, async (c) => {
    const session = required(c)
    const former = requiredChapter(c, session)
    const body = await bodyOf(c)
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
