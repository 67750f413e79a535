/*
 * Runs the direct message client against a local server that is made anew before each test. Two
 * accounts talk over that one server, `api` for `linWan` and `other` for `zhou`, so what the one
 * sends the other can read. The last cases go without it: they hand raw JSON to the models, or let
 * `testHttp` give a fixed answer, to tell what is read leniently from what is refused.
 */
import { beforeAll, beforeEach, expect, it } from 'vitest'
import { idOf } from '../../../server/library/ids'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { sha256Hex } from '../../core/digest'
import { testHttp } from '../../net/test-http'
import { provideTexts } from '../../text/provide-texts'
import { signedInHttp } from '../test-account'
import { DirectMessage, DirectMessageConversationState, DirectMessagePage } from './direct-message'
import { ReaderDirectMessageApi } from './reader-direct-message-api'

/**
 * `map` gives a plain `string[]`; the cast tells the compiler again that there are three.
 */
const [linWan, zhou, shenDu] = ['lin-wan', 'zhou-buyi', 'shen-du'].map((name) => idOf('person', name)) as [
  string,
  string,
  string,
]

// `void` drops the result, since Vitest would take a function that comes back from the hook as its
// clean-up.
beforeAll(async () => void (await provideTexts()))

let server: LocalServer
let api: ReaderDirectMessageApi
let other: ReaderDirectMessageApi
beforeEach(() => {
  server = createLocalServer()
  api = new ReaderDirectMessageApi(signedInHttp(server, linWan))
  other = new ReaderDirectMessageApi(signedInHttp(server, zhou))
})

it('carries messages, each once, and lets a stranger write one', async () => {
  expect(await api.availability().ask()).toBe(true)
  const { message } = await other.send(linWan, 'a', { text: 'Hello?' })
  // The same client id "a" must give back the same message, not a second one.
  expect((await other.send(linWan, 'a', { text: 'Hello?' })).message).toEqual(message)
  // A new client id makes it a second message, which has to wait until `linWan` has answered.
  await expect(other.send(linWan, 'b', { text: 'Anybody?' })).rejects.toMatchObject({ code: 'dm_awaiting_reply' })
  const { items } = await api.conversations('requests').ask()
  const request = items.find(({ peer }) => peer.userId === zhou)!
  // Of three sends one was a repetition and one was refused, so just one message is unread.
  expect(request).toMatchObject({ status: 'request_incoming', unreadCount: 1, lastMessage: { text: 'Hello?' } })

  const { conversation } = await api.send(zhou, 'c', { text: 'Yes!' })
  expect(conversation).toMatchObject({ status: 'active', canSend: true, canSendImages: true, restriction: null })
  // `after` leaves out the message it names, so only the reply comes; it isn't from `zhou`, who
  // reads here, hence `fromMe` is false.
  const page = await other.messages(request.conversationId, { after: message.seq }).ask()
  expect(page.items.map(({ text, fromMe }) => [text, fromMe])).toEqual([['Yes!', false]])
})

it('pages back through a long conversation', async () => {
  const { items } = await api.conversations('main').ask()
  // A conversation this long still has earlier messages after two pages of 30.
  const { conversationId } = items.find(({ lastMessage }) => lastMessage!.seq > 100)!
  const newest = await api.messages(conversationId).ask()
  const older = await api.messages(conversationId, { before: newest.items[0]!.seq }).ask()
  // The older page must end right before the newest one begins, for example at 70 where that
  // starts at 71: no gap and no overlap.
  expect([older.items.length, older.items.at(-1)!.seq, older.hasMoreBefore]).toEqual([
    30,
    newest.items[0]!.seq - 1,
    true,
  ])
  // `recalledIds` speaks of the whole conversation, so this holds only while all its recalled
  // messages lie on the newest page, in the same order.
  expect(newest.recalledIds).toEqual(newest.items.filter(({ kind }) => kind === 'recalled').map((it) => it.messageId))
})

/** As much of a JPEG as tells its size. */
const jpeg = Uint8Array.of(0xff, 0xd8, 0xff, 0xc0, 0, 17, 8, 1, 224, 2, 128, ...new Array<number>(30).fill(0))

it('carries pictures to who may see them', async () => {
  const { conversationId } = await api.peer(shenDu).ask()
  const imageId = await api.uploadImage(shenDu, jpeg)
  // Has to come right after the upload, as the next request would become the last one in the log.
  expect(server.log.at(-1)?.headers['x-varnel-content-sha256']).toBe(sha256Hex(jpeg))
  const { message } = await api.send(shenDu, 'p', { imageId })
  // Neither the upload nor the message names a size, so the server must have read it from the
  // picture.
  expect(message.image).toMatchObject({ imageId, width: 640, height: 480 })
  expect(await api.imageBytes(imageId)).toEqual(jpeg)
  // `zhou` has no part in this conversation and is told that there is no such picture, not that it
  // is forbidden.
  await expect(other.imageBytes(imageId)).rejects.toMatchObject({ code: 'not_found' })
  await expect(api.report(conversationId!, [message.messageId], 'spam')).rejects.toMatchObject({ httpStatus: 400 })
})

it('keeps strangers and blocked people away', async () => {
  expect(await api.setAcceptsStrangers(false)).toBe(false)
  await expect(other.send(linWan, 'a', { text: 'Hello?' })).rejects.toMatchObject({ code: 'dm_cannot_send' })
  await api.setBlocked(shenDu, true)
  expect((await api.blockedPeers().ask()).map(({ userId }) => userId)).toContain(shenDu)
  // Here `peer` still answers for someone who is blocked; only sending is closed.
  expect(await api.peer(shenDu).ask()).toMatchObject({ isBlocked: true, canSend: false, restriction: 'unavailable' })
})

it('reads what the server may say', () => {
  // Blanks around a word are trimmed, but case counts, and an unknown or missing kind gives null.
  const kinds = [' image ', 'IMAGE', 'sticker', undefined].map((kind) => DirectMessage({ kind }).kind)
  expect(kinds).toEqual(['image', null, null, null])
  // Strings pass for a flag and a number here, while a picture whose id is blank and an empty text
  // both become null.
  expect(DirectMessage({ from_me: 'true', seq: '17', image: { image_id: ' ' }, text: '' })).toMatchObject({
    fromMe: true,
    seq: 17,
    image: null,
    text: null,
  })
  const restrictions = [' ', 'awaiting_reply', 'rate_limit'].map(
    (send_restriction) => DirectMessageConversationState({ send_restriction }).restriction,
  )
  expect(restrictions).toEqual([null, 'awaiting_reply', 'unavailable'])
  // The message with `seq` 5 has no id and is dropped; 7 and 3 are then sorted to 3, 7.
  const items = [7, 3, 5].map((seq) => ({ seq, message_id: seq === 5 ? '' : `m${seq}` }))
  expect(DirectMessagePage({ items }).items.map(({ seq }) => seq)).toEqual([3, 7])
})

// Each row holds the end of the test's name, the call to make and the answer that it gets.
it.each<[string, (api: ReaderDirectMessageApi) => Promise<unknown>, unknown]>([
  ['a setting that is no yes or no', (api) => api.acceptsStrangers().ask(), { accept_stranger_requests: 'true' }],
  ['a list of blocks with a hole', (api) => api.blockedPeers().ask(), { items: [{}, null] }],
  ['a sent message without an id', (api) => api.send('a', 'b', { text: 'c' }), { message: {}, conversation: {} }],
  ['a picture without an id', (api) => api.uploadImage('a', new Uint8Array(1)), { image_id: ' ' }],
])('refuses an answer with %s', async (_case, call, answer) => {
  const http = testHttp(async () => Response.json(answer), { tokenProvider: () => 'token' })
  await expect(call(new ReaderDirectMessageApi(http))).rejects.toMatchObject({ code: 'unknown_error' })
})
