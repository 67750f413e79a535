import type { Context } from 'hono'
import type { Account } from '../accounts'
import { userOf } from '../answers/users'
import type { Area } from '../area'
import { Correspondence, isRecalled } from '../correspondence'
import { imageSize } from '../image-size'
import type { Conversation, Message } from '../library/conversations'
import { readMedia } from '../library/media'
import { limitOf, pageOf } from '../paging'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText, textIn } from '../request'
import type { State } from '../state'

const path = '/api/v1/reader/direct-messages'
const longestText = 2000
const largestPicture = 8_000_000
const characters = new Intl.Segmenter(undefined, { granularity: 'grapheme' })

const isAvailableTo = ({ ageBand }: Account) => ageBand.status === 'adult'

/** The account that asks, when it may write to others. */
function writingAccount(c: Context, state: State): Account {
  const account = requiredAccount(c, state)
  if (!isAvailableTo(account)) throw new Refusal(403, 'forbidden')
  return account
}

export const messagesArea: Area = (app, state) => {
  const letters = new Correspondence(state)
  const sentPictures = new Map<string, { readonly type: string; readonly bytes: Uint8Array<ArrayBuffer> }>()
  /** Also one of the library, which somebody has sent before the server started. */
  const pictureOf = (id: string) => sentPictures.get(id) ?? readMedia('photos', id)

  const stateFor = (c: Context, account: Account, conversation: Conversation) => ({
    conversation_id: conversation.messages.length > 0 ? conversation.id : null,
    peer: peerAnswer(c, letters.peerIn(conversation, account)),
    ...letters.rulesFor(account, conversation),
    last_read_seq: conversation.read[account.userId] ?? 0,
  })

  const peerAnswer = (c: Context, userId: string) => {
    const user = userOf(c, state, userId)
    const { display_name = null, avatar_url = null } = user ?? {}
    return { user_id: userId, display_name, avatar_url, deleted: user === null }
  }

  function messageAnswer(account: Account, message: Message) {
    const { id, seq, senderId, sentAt, clientId, text, imageId } = message
    const sent = {
      message_id: id,
      seq,
      sender_user_id: senderId,
      from_me: senderId === account.userId,
      sent_at: sentAt,
      client_message_id: clientId,
    }
    if (isRecalled(message)) return { ...sent, kind: 'recalled', text: null, image: null }
    if (!imageId) return { ...sent, kind: 'text', text, image: null }
    const size = imageSize(pictureOf(imageId)?.bytes ?? new Uint8Array())
    return { ...sent, kind: 'image', text, image: { image_id: imageId, width: null, height: null, ...size } }
  }

  app.get(`${path}/availability`, (c) => c.json({ enabled: isAvailableTo(requiredAccount(c, state)) }))

  app.get(`${path}/summary`, (c) => {
    const account = writingAccount(c, state)
    const [main, requests] = ['main', 'requests'].map((folder) => letters.inFolder(account, folder))
    const unread = (conversations: readonly Conversation[] = []) =>
      conversations.reduce((sum, it) => sum + letters.unreadBy(account, it), 0)
    return c.json({ main_unread: unread(main), request_count: requests?.length, request_unread: unread(requests) })
  })

  app.get(`${path}/conversations`, (c) => {
    const account = writingAccount(c, state)
    const { items, next_cursor } = pageOf(c, letters.inFolder(account, c.req.query('folder') ?? 'main'), ({ id }) => id)
    const answer = items.map((it) => ({
      conversation_id: it.id,
      peer: peerAnswer(c, letters.peerIn(it, account)),
      state: letters.statusFor(account, it),
      last_message: messageAnswer(account, it.messages.at(-1)!),
      unread_count: letters.unreadBy(account, it),
      updated_at: it.messages.at(-1)!.sentAt,
    }))
    return c.json({ items: answer, next_cursor })
  })

  app.get(`${path}/conversations/:id`, (c) => {
    const account = writingAccount(c, state)
    return c.json(stateFor(c, account, letters.required(account, c.req.param('id'))))
  })

  app.get(`${path}/peers/:userId`, (c) => {
    const account = writingAccount(c, state)
    return c.json(stateFor(c, account, letters.with(account, c.req.param('userId'))))
  })

  app.get(`${path}/conversations/:id/messages`, (c) => {
    const account = writingAccount(c, state)
    const { messages } = letters.required(account, c.req.param('id'))
    const limit = limitOf(c, 30)
    const [before, after] = [c.req.query('before_seq'), c.req.query('after_seq')].map((it) => (it ? Number(it) : null))
    const wanted = messages.filter(({ seq }) => (before == null || seq < before) && (after == null || seq > after))
    const page = after == null ? wanted.slice(-limit) : wanted.slice(0, limit)
    return c.json({
      items: page.map((message) => messageAnswer(account, message)),
      has_more_before: page.length > 0 && page[0]!.seq > 1,
      recalled_message_ids: messages.filter(isRecalled).map(({ id }) => id),
    })
  })

  app.post(`${path}/conversations/:id/read`, async (c) => {
    const account = writingAccount(c, state)
    const former = letters.required(account, c.req.param('id'))
    const { seq } = await bodyOf(c)
    if (!Number.isInteger(seq)) throw new Refusal(400, 'invalid_value', { field: 'seq' })
    return c.json(stateFor(c, account, letters.markRead(account, former, seq as number)))
  })

  app.post(`${path}/messages`, async (c) => {
    const account = writingAccount(c, state)
    const body = await bodyOf(c)
    const peerId = requiredText(body, 'recipient_user_id')
    const clientId = requiredText(body, 'client_message_id')
    if (peerId === account.userId || !userOf(c, state, peerId)) throw new Refusal(403, 'dm_cannot_send')
    const conversation = letters.with(account, peerId)
    const sent = conversation.messages.find((it) => it.clientId === clientId && it.senderId === account.userId)
    if (sent) return c.json({ message: messageAnswer(account, sent), conversation: stateFor(c, account, conversation) })

    const { can_send, can_send_images, send_restriction } = letters.rulesFor(account, conversation)
    if (!can_send)
      throw new Refusal(403, send_restriction === 'awaiting_reply' ? 'dm_awaiting_reply' : 'dm_cannot_send')
    const imageId = body.kind === 'image' ? requiredText(body, 'image_id') : null
    if (imageId && !can_send_images) throw new Refusal(403, 'dm_images_require_reply')
    if (imageId && !sentPictures.has(imageId)) throw new Refusal(400, 'dm_image_invalid')
    const text = imageId ? null : textIn(body, 'text').trim()
    if (text === '') throw new Refusal(400, 'dm_text_invalid')
    if (text && [...characters.segment(text)].length > longestText) throw new Refusal(400, 'dm_text_too_long')
    const changed = letters.add(conversation, { senderId: account.userId, text, imageId, clientId })
    const message = messageAnswer(account, changed.messages.at(-1)!)
    return c.json({ message, conversation: stateFor(c, account, changed) }, 201)
  })

  app.post(`${path}/images`, async (c) => {
    const account = writingAccount(c, state)
    const { can_send_images } = letters.rulesFor(account, letters.with(account, c.req.query('recipient_user_id') ?? ''))
    if (!can_send_images) throw new Refusal(403, 'dm_images_require_reply')
    const bytes = new Uint8Array(await c.req.arrayBuffer())
    if (bytes.length > largestPicture) throw new Refusal(413, 'payload_too_large')
    const size = imageSize(bytes)
    if (bytes[0] !== 0xff || bytes[1] !== 0xd8 || !size) throw new Refusal(400, 'dm_image_invalid')
    const image_id = crypto.randomUUID()
    sentPictures.set(image_id, { type: 'image/jpeg', bytes })
    return c.json({ image_id, ...size }, 201)
  })

  app.get(`${path}/images/:id`, (c) => {
    const account = writingAccount(c, state)
    const id = c.req.param('id')
    const isSeen = letters.of(account).some(({ messages }) => messages.some(({ imageId }) => imageId === id))
    const image = isSeen ? pictureOf(id) : null
    if (!image) throw new Refusal(404, 'not_found')
    return c.body(image.bytes, 200, { 'content-type': image.type })
  })

  app.get(`${path}/settings`, (c) =>
    c.json({ accept_stranger_requests: state.acceptsStrangers.of(writingAccount(c, state)) }),
  )

  app.patch(`${path}/settings`, async (c) => {
    const account = writingAccount(c, state)
    const accepts = (await bodyOf(c)).accept_stranger_requests
    if (typeof accepts !== 'boolean') throw new Refusal(400, 'invalid_value')
    return c.json({ accept_stranger_requests: state.acceptsStrangers.set(account, accepts) })
  })

  app.get(`${path}/blocks`, (c) => {
    const blocked = state.blockedUsers.of(writingAccount(c, state))
    return c.json({ items: blocked.map((userId) => peerAnswer(c, userId)) })
  })

  app.on(['PUT', 'DELETE'], `${path}/blocks/:userId`, (c) => {
    const account = writingAccount(c, state)
    const userId = c.req.param('userId')
    const others = state.blockedUsers.of(account).filter((id) => id !== userId)
    state.blockedUsers.set(account, c.req.method === 'PUT' ? [...others, userId] : others)
    return c.body(null, 204)
  })
}
