import type { Context } from 'hono'
import type { Account } from '../accounts'
import { userOf } from '../answers/users'
import type { Area } from '../area'
import { type Conversation, conversationId, type Message } from '../library/conversations'
import { chancesOf, pick } from '../library/ids'
import { personOf } from '../library/people'
import { limitOf, pageOf } from '../paging'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText, textIn } from '../request'

const path = '/api/v1/reader/direct-messages'
const longestText = 2000

/** How long people of the library take to answer. */
const answerMs = 4000

export const messagesArea: Area = (app, state) => {
  const peerIn = ({ people }: Conversation, { userId }: Account) => people.find((id) => id !== userId) ?? userId

  const conversationsOf = (account: Account): readonly Conversation[] =>
    [...state.conversations.values()].filter(({ people }) => people.includes(account.userId)).map(withAnswer)

  /** People of the library without an account reply as well, with one of the things they like to say. */
  function withAnswer(conversation: Conversation): Conversation {
    const last = conversation.messages.at(-1)
    const others = conversation.people.filter((id) => id !== last?.senderId && !state.accounts.byId(id))
    const person = personOf(others[0] ?? '')
    const isNew = last && last.clientId !== null && Date.now() > Date.parse(last.sentAt) + answerMs
    if (!person?.replies || !isNew) return conversation
    const text = pick(person.replies, chancesOf(last.id))
    return add(conversation, { senderId: person.id, text, imageId: null, clientId: null })
  }

  function add(conversation: Conversation, message: Omit<Message, 'id' | 'seq' | 'sentAt'>): Conversation {
    const seq = (conversation.messages.at(-1)?.seq ?? 0) + 1
    const added = { ...message, id: crypto.randomUUID(), seq, sentAt: new Date().toISOString() }
    const read = { ...conversation.read, [message.senderId]: seq }
    const changed = { ...conversation, messages: [...conversation.messages, added], read }
    state.conversations.set(conversation.id, changed)
    return changed
  }

  /** Until both have written, it is a request of the one to the other. */
  function statusFor(account: Account, { messages }: Conversation): string {
    const writers = new Set(messages.map(({ senderId }) => senderId))
    if (writers.size === 0) return 'none'
    if (writers.size > 1) return 'active'
    return writers.has(account.userId) ? 'request_outgoing' : 'request_incoming'
  }

  function stateFor(c: Context, account: Account, conversation: Conversation) {
    const peerId = peerIn(conversation, account)
    const status = statusFor(account, conversation)
    const isBlocked = state.blockedUsers.of(account).includes(peerId)
    const isWaiting = status === 'request_outgoing'
    return {
      conversation_id: conversation.messages.length > 0 ? conversation.id : null,
      peer: peerAnswer(c, peerId),
      state: status,
      can_send: !isBlocked && !isWaiting,
      can_send_images: !isBlocked && status === 'active',
      send_restriction: isBlocked ? 'unavailable' : isWaiting ? 'awaiting_reply' : null,
      last_read_seq: conversation.read[account.userId] ?? 0,
      blocked_by_viewer: isBlocked,
    }
  }

  const peerAnswer = (c: Context, userId: string) => {
    const user = userOf(c, state, userId)
    const { display_name = null, avatar_url = null } = user ?? {}
    return { user_id: userId, display_name, avatar_url, deleted: user === null }
  }

  const messageAnswer = (account: Account, message: Message) => ({
    message_id: message.id,
    seq: message.seq,
    sender_user_id: message.senderId,
    from_me: message.senderId === account.userId,
    kind: message.imageId ? 'image' : 'text',
    text: message.text,
    image: message.imageId ? { image_id: message.imageId, width: null, height: null } : null,
    sent_at: message.sentAt,
    client_message_id: message.clientId,
  })

  const unreadBy = ({ userId }: Account, { messages, read }: Conversation) =>
    messages.filter(({ seq, senderId }) => senderId !== userId && seq > (read[userId] ?? 0)).length

  const inFolder = (account: Account, folder: string) =>
    conversationsOf(account).filter(
      (it) => (statusFor(account, it) === 'request_incoming') === (folder === 'requests') && it.messages.length > 0,
    )

  function requiredConversation(account: Account, id: string): Conversation {
    const found = conversationsOf(account).find((it) => it.id === id)
    if (!found) throw new Refusal(404, 'not_found')
    return found
  }

  const withPeer = (account: Account, peerId: string): Conversation => {
    const id = conversationId(account.userId, peerId)
    return (
      conversationsOf(account).find((it) => it.id === id) ?? {
        id,
        people: [account.userId, peerId],
        messages: [],
        read: {},
      }
    )
  }

  app.get(`${path}/availability`, (c) => c.json({ enabled: requiredAccount(c, state).ageBand.status === 'adult' }))

  app.get(`${path}/summary`, (c) => {
    const account = requiredAccount(c, state)
    const unread = (folder: string) => inFolder(account, folder).reduce((sum, it) => sum + unreadBy(account, it), 0)
    const request_count = inFolder(account, 'requests').length
    return c.json({ main_unread: unread('main'), request_count, request_unread: unread('requests') })
  })

  app.get(`${path}/conversations`, (c) => {
    const account = requiredAccount(c, state)
    const lastAt = ({ messages }: Conversation) => messages.at(-1)?.sentAt ?? ''
    const sorted = [...inFolder(account, c.req.query('folder') ?? 'main')].sort((a, b) =>
      lastAt(b).localeCompare(lastAt(a)),
    )
    const { items, next_cursor } = pageOf(c, sorted, ({ id }) => id)
    const answer = items.map((it) => ({
      conversation_id: it.id,
      peer: peerAnswer(c, peerIn(it, account)),
      state: statusFor(account, it),
      last_message: messageAnswer(account, it.messages.at(-1)!),
      unread_count: unreadBy(account, it),
      updated_at: lastAt(it),
    }))
    return c.json({ items: answer, next_cursor })
  })

  app.get(`${path}/conversations/:id`, (c) => {
    const account = requiredAccount(c, state)
    return c.json(stateFor(c, account, requiredConversation(account, c.req.param('id'))))
  })

  app.get(`${path}/peers/:userId`, (c) => {
    const account = requiredAccount(c, state)
    return c.json(stateFor(c, account, withPeer(account, c.req.param('userId'))))
  })

  app.get(`${path}/conversations/:id/messages`, (c) => {
    const account = requiredAccount(c, state)
    const { messages } = requiredConversation(account, c.req.param('id'))
    const limit = limitOf(c, 30)
    const [before, after] = [c.req.query('before_seq'), c.req.query('after_seq')].map((it) => (it ? Number(it) : null))
    const wanted = messages.filter(({ seq }) => (before == null || seq < before) && (after == null || seq > after))
    const page = after == null ? wanted.slice(-limit) : wanted.slice(0, limit)
    return c.json({
      items: page.map((message) => messageAnswer(account, message)),
      has_more_before: page.length > 0 && page[0]!.seq > 1,
      recalled_message_ids: [],
    })
  })

  app.post(`${path}/conversations/:id/read`, async (c) => {
    const account = requiredAccount(c, state)
    const former = requiredConversation(account, c.req.param('id'))
    const seq = Math.max(Number((await bodyOf(c)).seq) || 0, former.read[account.userId] ?? 0)
    const conversation = { ...former, read: { ...former.read, [account.userId]: seq } }
    state.conversations.set(former.id, conversation)
    return c.json(stateFor(c, account, conversation))
  })

  app.post(`${path}/messages`, async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const peerId = requiredText(body, 'recipient_user_id')
    const clientId = requiredText(body, 'client_message_id')
    if (peerId === account.userId || !userOf(c, state, peerId)) throw new Refusal(403, 'dm_cannot_send')
    const conversation = withPeer(account, peerId)
    const sent = conversation.messages.find((message) => message.clientId === clientId)
    if (sent) return c.json({ message: messageAnswer(account, sent), conversation: stateFor(c, account, conversation) })

    const { can_send, can_send_images, send_restriction } = stateFor(c, account, conversation)
    if (!can_send)
      throw new Refusal(403, send_restriction === 'awaiting_reply' ? 'dm_awaiting_reply' : 'dm_cannot_send')
    const imageId = body.kind === 'image' ? requiredText(body, 'image_id') : null
    if (imageId && !can_send_images) throw new Refusal(403, 'dm_images_require_reply')
    const text = imageId ? null : textIn(body, 'text').trim()
    if (text === '') throw new Refusal(400, 'dm_text_invalid')
    if (text && [...text].length > longestText) throw new Refusal(400, 'dm_text_too_long')
    const changed = add(conversation, { senderId: account.userId, text, imageId, clientId })
    const message = messageAnswer(account, changed.messages.at(-1)!)
    return c.json({ message, conversation: stateFor(c, account, changed) }, 201)
  })

  app.post(`${path}/images`, async (c) => {
    requiredAccount(c, state)
    const bytes = new Uint8Array(await c.req.arrayBuffer())
    if (bytes[0] !== 0xff || bytes[1] !== 0xd8) throw new Refusal(400, 'dm_image_invalid')
    const image_id = crypto.randomUUID()
    state.essayImages.set(image_id, { type: 'image/jpeg', bytes })
    return c.json({ image_id, width: null, height: null }, 201)
  })

  app.get(`${path}/images/:id`, (c) => {
    requiredAccount(c, state)
    const image = state.essayImages.get(c.req.param('id'))
    if (!image) throw new Refusal(404, 'not_found')
    return c.body(image.bytes, 200, { 'content-type': image.type })
  })

  app.get(`${path}/settings`, (c) =>
    c.json({ accept_stranger_requests: state.acceptsStrangers.of(requiredAccount(c, state)) }),
  )

  app.patch(`${path}/settings`, async (c) => {
    const account = requiredAccount(c, state)
    const accepts = (await bodyOf(c)).accept_stranger_requests
    if (typeof accepts !== 'boolean') throw new Refusal(400, 'invalid_value')
    return c.json({ accept_stranger_requests: state.acceptsStrangers.set(account, accepts) })
  })

  app.get(`${path}/blocks`, (c) => {
    const blocked = state.blockedUsers.of(requiredAccount(c, state))
    return c.json({ items: blocked.map((userId) => peerAnswer(c, userId)) })
  })

  app.on(['PUT', 'DELETE'], `${path}/blocks/:userId`, (c) => {
    const account = requiredAccount(c, state)
    const userId = c.req.param('userId')
    const others = state.blockedUsers.of(account).filter((id) => id !== userId)
    state.blockedUsers.set(account, c.req.method === 'PUT' ? [...others, userId] : others)
    return c.body(null, 204)
  })
}
