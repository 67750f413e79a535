import type { DirectMessage } from '../../api/messages/direct-message'
import type { UnsentMessage } from '../../common/messages/direct-message-outbox'

type Side = 'mine' | 'theirs'

type Content = { readonly time: Date } | { readonly message: DirectMessage } | { readonly unsent: UnsentMessage }

export type ChatRow = Content & {
  /** A message keeps it when it arrives, so that it isn't drawn anew. */
  readonly key: string
  /** Who speaks; nobody in a note between the messages. */
  readonly side: Side | null
  /** The first of several that somebody says one after the other. */
  readonly startsRun: boolean
  /** To what stands above, in pixels. The first one has it too: it stays in place when older ones come in above it. */
  readonly gap: number
}

/** Between messages further apart than this stands the time, in milliseconds. */
const pause = 5 * 60_000

/** What a conversation shows, from the oldest message to the newest. What is still on its way comes last. */
export function chatRows(messages: readonly DirectMessage[], unsent: readonly UnsentMessage[]): readonly ChatRow[] {
  const said: readonly (readonly [key: string, content: Content, side: Side | null, time: Date | null])[] = [
    ...messages.map((message) => {
      const side = message.kind === 'recalled' ? null : message.fromMe ? ('mine' as const) : ('theirs' as const)
      const key = (message.fromMe && message.clientMessageId) || message.messageId
      return [key, { message }, side, message.sentAt] as const
    }),
    ...unsent.map((it) => [it.clientMessageId, { unsent: it }, 'mine', it.createdAt] as const),
  ]
  const rows: ChatRow[] = []
  const add = (key: string, content: Content, side: Side | null) => {
    const above = rows.at(-1)
    const isSameSide = side !== null && above?.side === side
    const gap = above && 'time' in above ? 8 : isSameSide ? 4 : 16
    rows.push({ ...content, key, side, startsRun: side !== null && !isSameSide, gap })
  }
  let last = Number.NEGATIVE_INFINITY
  for (const [key, content, side, time] of said) {
    if (time) {
      if (time.getTime() - last > pause) add(`time ${key}`, { time }, null)
      last = time.getTime()
    }
    add(key, content, side)
  }
  return rows
}
