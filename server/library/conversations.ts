import { dataOf, namesIn } from './files'
import { idOf } from './ids'
import { personOf } from './people'
import { daysAgo } from './times'

/** By the file of the other person. */
type MessagesFile = Readonly<
  Record<
    string,
    {
      readonly request?: 'incoming' | 'outgoing'
      readonly unread?: number
      readonly days_ago: number
      readonly lines: readonly { readonly me?: boolean; readonly text: string }[]
    }
  >
>

export interface Message {
  readonly id: string
  readonly seq: number
  readonly senderId: string
  readonly text: string | null
  readonly imageId: string | null
  readonly sentAt: string
  readonly clientId: string | null
}

/** What two people write to each other. */
export interface Conversation {
  readonly id: string
  readonly people: readonly [string, string]
  readonly messages: readonly Message[]
  /** How far each of them has read. */
  readonly read: Readonly<Record<string, number>>
}

export const conversationId = (one: string, other: string): string =>
  idOf('conversation', [one, other].sort().join('/'))

/** What had been written before the server started. */
export const firstConversations = (): readonly Conversation[] =>
  namesIn('messages').flatMap((file) => {
    const me = personOf(file.replace('.yaml', ''))
    const written = dataOf<MessagesFile>('messages', file) ?? {}
    return Object.entries(written).flatMap(([slug, { lines, unread = 0, days_ago }]): readonly Conversation[] => {
      const other = personOf(slug)
      if (!me || !other) return []
      const id = conversationId(me.id, other.id)
      const messages = lines.map((line, index) => ({
        id: idOf('message', `${id}/${index}`),
        seq: index + 1,
        senderId: line.me ? me.id : other.id,
        text: line.text,
        imageId: null,
        sentAt: daysAgo(days_ago + (lines.length - 1 - index) / 50),
        clientId: null,
      }))
      return [
        { id, people: [me.id, other.id], messages, read: { [me.id]: lines.length - unread, [other.id]: lines.length } },
      ]
    })
  })
