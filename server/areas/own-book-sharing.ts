import { randomBytes } from 'node:crypto'
import { ownBookDetail } from '../answers/own-books'
import type { Area } from '../area'
import type { Invite, OwnBook } from '../own-books/own-books'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText, textIn } from '../request'
import { sharingTerms } from './own-books'

const root = '/api/v1/reader/library'
const mostRecipients = 5
const inviteMs = 24 * 3600_000

const inviteAnswer = ({ id, maxUses, usedCount, expiresAt }: Invite) => ({
  invite_id: id,
  max_uses: maxUses,
  used_count: usedCount,
  expires_at: expiresAt,
})

/** How the owner of a book lets a few others read it. */
export const ownBookSharingArea: Area = (app, state) => {
  const { ownBooks } = state

  app.get(`${root}/books/:bookId/shares`, (c) =>
    c.json(sharesOf(ownBooks.requiredOwn(requiredAccount(c, state), c.req.param('bookId')))),
  )

  const sharesOf = ({ isShared, recipients, invite }: OwnBook) => ({
    sharing_enabled: isShared,
    sharing_blocked: false,
    sharing_suspended: false,
    max_recipients: mostRecipients,
    recipients: recipients.map(({ id, userId, since }) => ({
      share_id: id,
      display_name: state.accounts.byId(userId)?.displayName ?? '',
      created_at: since,
    })),
    active_invite: invite && invite.expiresAt > new Date().toISOString() ? inviteAnswer(invite) : null,
  })

  app.post(`${root}/books/:bookId/share-invites`, async (c) => {
    const account = requiredAccount(c, state)
    const book = ownBooks.requiredOwn(account, c.req.param('bookId'))
    if (textIn(await bodyOf(c), 'terms_version') === sharingTerms) ownBooks.agreed.add(account.userId)
    if (!ownBooks.agreed.has(account.userId)) {
      throw new Refusal(409, 'personal_library_sharing_consent_required', { terms_version: sharingTerms })
    }
    const left = mostRecipients - book.recipients.length
    if (left <= 0) throw new Refusal(409, 'personal_library_share_limit_reached')
    const token = randomBytes(32).toString('base64url')
    const expiresAt = new Date(Date.now() + inviteMs).toISOString()
    const invite = { id: crypto.randomUUID(), token, maxUses: left, usedCount: 0, expiresAt }
    ownBooks.put({ ...book, isShared: true, invite })
    return c.json({ ...inviteAnswer(invite), token, share_url: `https://varnel.example/shared-book#${token}` }, 201)
  })

  app.post(`${root}/share-invites/accept`, async (c) => {
    const account = requiredAccount(c, state)
    const book = ownBooks.byInvite(requiredText(await bodyOf(c), 'token'))
    if (!book?.invite) throw new Refusal(404, 'personal_library_share_invite_invalid')
    const isReader = ownBooks.of(account).includes(book)
    if (isReader) return c.json(ownBookDetail(c, state, account, book))
    if (book.recipients.length >= mostRecipients) throw new Refusal(409, 'personal_library_share_limit_reached')
    const recipient = { id: crypto.randomUUID(), userId: account.userId, since: new Date().toISOString() }
    const accepted = ownBooks.put({
      ...book,
      recipients: [...book.recipients, recipient],
      invite: { ...book.invite, usedCount: book.invite.usedCount + 1 },
    })
    return c.json(ownBookDetail(c, state, account, accepted))
  })

  app.delete(`${root}/books/:bookId/shares/:shareId`, (c) => {
    const book = ownBooks.requiredOwn(requiredAccount(c, state), c.req.param('bookId'))
    const recipients = book.recipients.filter(({ id }) => id !== c.req.param('shareId'))
    if (recipients.length === book.recipients.length) throw new Refusal(404, 'personal_library_share_not_found')
    ownBooks.put({ ...book, recipients })
    return c.body(null, 204)
  })

  app.patch(`${root}/books/:bookId/sharing`, (c) => {
    const book = ownBooks.requiredOwn(requiredAccount(c, state), c.req.param('bookId'))
    return c.json(sharesOf(ownBooks.put({ ...book, isShared: false, recipients: [], invite: null })))
  })
}
