import type { Context } from 'hono'
import { comparisonOf, ownBookDetail } from '../answers/own-books'
import type { Area } from '../area'
import { readableFormats } from '../own-books/book-file'
import { type OwnImport, statusOf } from '../own-books/own-imports'
import { sha256Of } from '../own-books/read-picture'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText, textIn } from '../request'
import { ownBookLimits, ownBooksOf } from './own-books'

const root = '/api/v1/reader/library/imports'

/** How a file becomes a book: it is sent, read, and taken over when its owner has said how it is called. */
export const ownBookImportsArea: Area = (app, state) => {
  const answer = (c: Context, it: OwnImport) => {
    const status = statusOf(it)
    const found = status === 'ready' && !('fault' in it.found) ? it.found : null
    const locale = found && localeOf(found.locale, found.chapters[0]?.body ?? '')
    return {
      session_id: it.id,
      status,
      original_file_name: it.fileName,
      format: it.format,
      byte_size: it.bytes,
      suggested_title: found?.title ?? '',
      suggested_author: found?.author ?? '',
      language_detection: { locale: locale ?? '', status: locale ? 'detected' : 'uncertain' },
      language: found ? comparisonOf(c, state, locale ?? '') : null,
      error_code: status === 'failed' && 'fault' in it.found ? it.found.fault : null,
      committed_book_id: it.bookId,
    }
  }
  const requiredImport = (c: Context): OwnImport => {
    const found = state.ownImports.of(requiredAccount(c, state), c.req.param('id') ?? '')
    if (!found) throw new Refusal(404, 'personal_library_import_not_found')
    return found
  }
  const refuseKnown = (c: Context, digest: string) => {
    const known = ownBooksOf(state, requiredAccount(c, state)).find((book) => book.digest === digest)
    if (known) throw new Refusal(409, 'personal_library_duplicate_book', { book_id: known.id })
  }

  app.get(root, (c) => c.json({ items: state.ownImports.openOf(requiredAccount(c, state)).map((it) => answer(c, it)) }))

  app.post(root, async (c) => {
    const account = requiredAccount(c, state)
    const format = c.req.query('format') ?? ''
    const { file } = await c.req.parseBody()
    if (!(file instanceof File) || !readableFormats.includes(format) || file.size === 0) {
      throw new Refusal(400, 'personal_library_file_invalid')
    }
    if (file.size > ownBookLimits.bytesOfFile) throw new Refusal(413, 'personal_library_file_too_large')
    const isFull =
      ownBooksOf(state, account).length >= ownBookLimits.books ||
      state.ownImports.openOf(account).length >= ownBookLimits.imports
    if (isFull) throw new Refusal(409, 'personal_library_quota_exceeded')
    const bytes = Buffer.from(await file.arrayBuffer())
    refuseKnown(c, sha256Of(bytes))
    return c.json(answer(c, state.ownImports.add(account, file.name, format, bytes)), 201)
  })

  app.get(`${root}/:id`, (c) => c.json(answer(c, requiredImport(c))))

  app.delete(`${root}/:id`, (c) => {
    state.ownImports.remove(requiredImport(c))
    return c.body(null, 204)
  })

  app.post(`${root}/:id/commit`, async (c) => {
    const account = requiredAccount(c, state)
    const it = requiredImport(c)
    const body = await bodyOf(c)
    const title = requiredText(body, 'title')
    // The same key names the same book, also after a lost answer.
    const made = it.bookId ? ownBooksOf(state, account).find(({ id }) => id === it.bookId) : null
    if (made) return c.json(ownBookDetail(c, state, account, made))
    if (it.bookId) throw new Refusal(409, 'personal_library_import_already_committed')
    if (statusOf(it) !== 'ready' || 'fault' in it.found) throw new Refusal(409, 'personal_library_import_not_ready')
    refuseKnown(c, it.digest)
    const { chapters, ...found } = it.found
    const locale = textIn(body, 'source_locale') || localeOf(found.locale, chapters[0]?.body ?? '')
    if (!locale) throw new Refusal(400, 'personal_library_language_unconfirmed')
    const book = state.ownBooks.put({
      ...found,
      id: crypto.randomUUID(),
      ownerId: account.userId,
      title,
      author: textIn(body, 'author_name'),
      locale,
      format: it.format,
      digest: it.digest,
      bytes: it.bytes,
      units: chapters.map((chapter) => ({ ...chapter, id: crypto.randomUUID(), translations: {} })),
      version: 0,
      updatedAt: '',
      isShared: false,
      recipients: [],
      invite: null,
    })
    state.ownImports.commit(it, book.id)
    return c.json(ownBookDetail(c, state, account, book), 201)
  })
}

/** What the file says, or what its letters tell. Of the languages with Latin ones only English is known. */
function localeOf(said: string, text: string): string | null {
  if (said) return said
  const count = (letters: RegExp) => text.match(letters)?.length ?? 0
  if (count(/[\u3040-\u30ff]/g) > 10) return 'ja'
  if (count(/[\uac00-\ud7af]/g) > 10) return 'ko'
  if (count(/\b(the|and|of|to)\b/gi) > count(/\w+/g) / 20) return 'en'
  if (count(/[\u4e00-\u9fff]/g) <= 10) return null
  return count(/[們這個說為來時會對]/g) > count(/[们这个说为来时会对]/g) ? 'zh-Hant' : 'zh-Hans'
}
